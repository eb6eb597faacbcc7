import { chapterStreams } from './streams/chapter-streams'
import { novelStreams } from './streams/novel-streams'

/**
 * Calls with which AI writes a text. The whole reply is loaded before the callbacks get the text.
 *
 * These calls show neither a price nor a loading indicator: the pages do that themselves.
 */
export const aiWritingCalls = { ...novelStreams, ...chapterStreams }
