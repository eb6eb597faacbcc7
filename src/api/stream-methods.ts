import { chapterStreams } from './streams/chapter-streams'
import { novelStreams } from './streams/novel-streams'

/**
 * Calls that generate a text. The whole reply is loaded before the callbacks get the text.
 *
 * Only the login is added to these requests: the pages show the price and the loading indicator themselves.
 */
export const streamMethods = { ...novelStreams, ...chapterStreams }
