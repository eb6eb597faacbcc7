import { tableOf } from '../../core/rows.ts'
import { hoursAgo } from '../../core/times.ts'
import type { MarkRow, PostRow } from '../rows.ts'

/**
 * Ids of the posts that user 1 likes (`liked`) or has among the favourites (`kept`). For some topics, the feeds show
 * an answer instead of the topic's text. The user then likes this answer (`answer_id`), not the topic.
 */
const liked = [1, 2, 3, 5, 6, 8, 9, 12, 13, 16, 20, 31, 203, 206, 208, 211, 214]
const kept = [3, 4, 7, 10, 11, 14, 15, 18, 22, 27, 203, 204, 207, 209, 212]

export function seedMarks(posts: PostRow[]) {
  const rows: Omit<MarkRow, 'id' | 'user_id' | 'created_at'>[] = []
  for (const [reaction, ids] of [
    ['like', liked],
    ['favorite', kept],
  ] as const)
    for (const id of ids) {
      const { answer_id } = posts.find((post) => post.id === id)!
      rows.push({ post_id: id, answer_id, reaction, side: 0 })
    }
  // User 1 has not voted on the first manuscripts yet, so that tests can vote on them.
  const judged = posts.filter(({ id, judged, author_id }) => judged && author_id !== 1 && id > 206)
  for (const { id } of judged.slice(0, 16))
    rows.push({ post_id: id, answer_id: 0, reaction: 'vote', side: id % 3 ? 1 : -1 })
  return tableOf(
    rows.map((row, index) => ({ ...row, id: index + 1, user_id: 1, created_at: hoursAgo(index * 9 + 0.3) })),
  )
}
