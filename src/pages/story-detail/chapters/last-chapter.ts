import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { StoryChapter } from '@/api/records/world-story'
import { readListPage } from '@/composables/list-page'

const limit = 20

/**
 * Loads the last chapter of a story, or null if it has none. The chapter list that the user sees may be incomplete or
 * outdated, so the service is asked again.
 *
 * `count` is the expected number of chapters. The search begins on the page of results where the last one should be.
 */
export async function findLastChapter(story_id: Id, count: number): Promise<StoryChapter | null> {
  const pageOf = async (page: number) =>
    readListPage<StoryChapter>(await api.getStoryChapters({ story_id, page, limit }))
  let last: StoryChapter | undefined
  let page = Math.ceil(count / limit) || 1
  for (;;) {
    const { rows, hasMore } = await pageOf(page)
    last = rows.at(-1) ?? last
    if (rows.length && hasMore) page++
    else if (!last && page > 1) page--
    else return last ?? null
  }
}
