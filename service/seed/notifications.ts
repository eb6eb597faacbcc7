/*
 * Builds 45 notification rows for user 1 by cycling through six kinds of message. Kind, sender,
 * read state, age and linked article all follow from a row's index, so a change to the count or to
 * either list shifts them together.
 */
import { picture } from '../pictures.ts'
import { tableOf } from '../rows.ts'
import type { NotificationRow } from '../store.ts'
import { hoursAgo } from '../times.ts'

const senders = ['青梧', '老周讲故事', '南柯一页', '阿迟', '林深见鹿', '半盏灯']

const kinds = [
  { type: 'comment', title: '评论了你的文章', content: '开头那场雨写得真好，我仿佛也站在渡口等船。' },
  {
    type: 'reply',
    title: '回复了你的评论',
    content: '谢谢，你说的节奏问题我改了一版，有空再看看？',
    parent: '第三章的打斗可以再短一些，悬念会更足。',
  },
  { type: 'like', title: '赞了你的评论', content: '人物先有缺口，故事才有风。' },
  { type: 'favorite', title: '收藏了你的文章', content: '《写群像时怎样不让配角变成背景板》' },
  { type: 'follow', title: '关注了你', content: '' },
  { type: 'system', title: '系统通知', content: '你的作品《长夜渡》已连续更新七天，奖励的字包已经到账。' },
]

/** Three pages for the first user, the newest three unread. Rows with higher ids are newer. */
export function seedNotifications() {
  // With 45 rows, indexes 42 to 44 stay unread, and the ages run from 315 hours for id 1 down to 7
  // hours for id 45.
  const count = 45
  return tableOf(
    Array.from({ length: count }, (_, index): NotificationRow => {
      const { type, title, content, parent } = kinds[index % kinds.length]
      // Both lists have six entries, so a kind always meets the same sender: index 7 gives a reply
      // from the second one.
      const sender = type === 'system' ? 'Quillmere' : senders[index % senders.length]
      // Follows and system messages concern no article, so their target stays empty and they get
      // no article_id.
      const isArticle = type !== 'follow' && type !== 'system'
      return {
        id: index + 1,
        user_id: 1,
        type,
        target_type: isArticle ? 'article_comment' : '',
        target_id: isArticle ? index + 1 : 0,
        is_read: index < count - 3 ? 1 : 0,
        sender_name: sender,
        sender_avatar: picture(200, 200, sender.slice(0, 1)),
        title,
        content,
        created_at: hoursAgo((count - index) * 7),
        extra_data: {
          ...(isArticle && { article_id: (index % 20) + 1 }),
          ...(parent && { parent_content: parent }),
        },
      }
    }),
  )
}
