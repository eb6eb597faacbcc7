/*
 * Maps the script names in the addresses of the community's requests to the functions that answer
 * them.
 */
import type { Endpoint } from '../core/call.ts'
import { writingChapterSource } from './answers/writing_chapter_source.ts'
import { writingCommunity } from './answers/writing_community.ts'

export const communityEndpoints: Record<string, Endpoint> = {
  'writing_chapter_source.php': writingChapterSource,
  'writing_community.php': writingCommunity,
}
