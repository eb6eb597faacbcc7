import { chapterStreams } from './streams/chapter-streams'
import { novelStreams } from './streams/novel-streams'

/**
 * Generations read after they have been written. They send the login themselves, ask for no price and raise no
 * loading indicator: the pages that call them do.
 */
export const streamMethods = { ...novelStreams, ...chapterStreams }
