import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { StoryChapter } from '@/api/records/world-story'
import { readListPage } from '@/composables/list-page'

const limit = 20

/**
 * The chapter after which the story goes on, as the service has it now; null for a story without any. Their list on the
 * page may end before it, and may be older than what was written last. `count` is where it is looked for first.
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
