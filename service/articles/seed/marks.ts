import { rowsOf, type Table } from '../../core/rows.ts'
import type { ArticleCommentRow, ArticleRow } from '../rows.ts'

const marksOn = (rows: { id: number }[]): Record<string, boolean> =>
  Object.fromEntries(rows.map(({ id }) => [`1:${id}`, true]))

/** The articles and comments that user 1 has liked or saved. */
export function seedMarks(articles: Table<ArticleRow>, comments: Table<ArticleCommentRow>) {
  const older = rowsOf(articles).slice(7)
  return {
    likes: marksOn(older),
    favorites: marksOn(older),
    commentLikes: marksOn(rowsOf(comments).slice(-4)),
  }
}
