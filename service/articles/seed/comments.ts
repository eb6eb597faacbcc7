import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import { hoursAgo } from '../../core/times.ts'
import { writerOf } from '../../users/seed/users.ts'
import type { ArticleCommentRow, ArticleRow } from '../rows.ts'

const comments = [
  '“先写结尾”救了我。知道船要靠哪个岸，划桨就不慌了。',
  '想问作者：如果结尾那盏灯，写到一半自己灭了呢？',
  '照着试了三天，第一次一口气写完了一章。',
  '停在一句话的中间，这个办法真的管用，第二天坐下就知道要写什么。',
  '能不能再讲讲，配角什么时候该离场？\n我总是舍不得。',
  '收藏了。下次卡文的时候再来读一遍。',
  '删掉形容词那段，我一边读一边脸红。',
  '不太同意。有的故事就是要慢慢走，读者也愿意陪着。',
  '把稿子大声读给猫听，它走开的地方我都改了。',
]
const replies = [
  '可是写着写着，岸会自己动。',
  '我也是这样，后来干脆让它灭了，反而成了最好的一章。',
  '同感，抱抱。',
  '谢谢，今晚就试。',
  '回复 @青梧：同感，抱抱。 | 写完记得来说一声！',
]

/**
 * Creates 45 comments (three pages) on the first article, and up to six on each other article. The second comment on
 * the first article has 45 replies.
 */
export function seedArticleComments(articles: Table<ArticleRow>) {
  const rows: ArticleCommentRow[] = []

  function addComment(
    article: ArticleRow,
    parent: number,
    hours: number,
    values: Partial<ArticleCommentRow> = {},
  ) {
    const id = rows.length + 1
    const texts = parent ? replies : comments
    const row: ArticleCommentRow = {
      id,
      article_id: article.id,
      parent_id: parent,
      user_id: id % 9 === 4 ? 1 : writerOf(id * 7).id,
      content: texts[id % texts.length],
      created_at: hoursAgo(hours),
      like_count: (id * 7) % 25,
      is_pinned: 0,
      status: 1,
      ...values,
    }
    rows.push(row)
    article.comment_count += row.status
    return id
  }

  for (const article of rowsOf(articles)) {
    const isFirst = article.id === 1
    for (let index = 0; index < (isFirst ? 45 : article.id % 7); index++) {
      const hours = index * 5 + article.id / 2
      const comment = addComment(article, 0, hours, {
        is_pinned: isFirst && index === 3 ? 1 : 0,
        status: index === 5 ? 0 : 1,
      })
      const count = isFirst && index === 1 ? 45 : [2, 0, 0, 1][index % 4]
      for (let reply = 1; reply <= count; reply++)
        addComment(article, comment, hours * (1 - reply / (count + 1)))
    }
  }
  return tableOf(rows)
}
