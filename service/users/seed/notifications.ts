import type { ArticleCommentRow } from '../../articles/rows.ts'
import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import { hoursAgo, timeText } from '../../core/times.ts'
import type { NotificationRow, UserRow } from '../rows.ts'
import { writerOf } from './users.ts'

type Message = Pick<NotificationRow, 'type' | 'content'> & Partial<NotificationRow>

interface MessageSources {
  articleComments: Table<ArticleCommentRow>
  users: Table<UserRow>
}

/** Messages about everything except comments on articles, which `commentsForMessages` selects. */
const events: Message[] = [
  { type: 'like', target_type: 'worldview', target_id: 1, content: '九州行旅图' },
  { type: 'favorite', target_type: 'story', target_id: 2, content: '渡口来信' },
  { type: 'comment', target_type: 'character', target_id: 1, content: '他为什么不肯上岸？好想知道。' },
  {
    type: 'reply',
    target_type: 'writing_help',
    target_id: 2,
    content: '让他回头，但只看见空的码头。这样两边都不辜负。',
    extra_data: { reply_id: 12, parent_content: '卡在第十二章，主角该不该回头' },
  },
  { type: 'system', title: '系统通知', content: '你的作品《长夜渡》已连续更新七天，奖励的字包已经到账。' },
  { type: 'follow', content: '' },
]

/**
 * Selects the comments on articles for the messages to user 1: comments of other users, and their replies to user 1.
 * The messages need stored comments instead of invented texts, because a tap on a message opens its comment.
 */
function commentsForMessages(comments: Table<ArticleCommentRow>) {
  const rows = rowsOf(comments).filter((row) => row.user_id !== 1 && row.status)
  return {
    comments: rows.filter((row) => !row.parent_id),
    replies: rows.filter((row) => comments[row.parent_id]?.user_id === 1),
  }
}

/** Returns a function that creates the message with a certain index. Different kinds of messages take turns. */
export function messageMaker({ articleComments: all, users }: MessageSources) {
  const { comments, replies } = commentsForMessages(all)
  return (index: number, user = 1): Omit<NotificationRow, 'id'> => {
    const kind = index % (events.length + 2)
    const sourceComments = [replies, comments][kind - events.length]
    const comment = sourceComments?.[index % sourceComments.length]
    const message = comment
      ? {
          type: comment.parent_id ? 'reply' : 'comment',
          target_type: 'article_comment',
          target_id: comment.id,
          content: comment.content,
          extra_data: { article_id: comment.article_id, parent_content: all[comment.parent_id]?.content },
        }
      : events[kind]
    const sender = comment ? users[comment.user_id] : message.type === 'system' ? undefined : writerOf(index)
    return {
      user_id: user,
      target_type: '',
      target_id: 0,
      is_read: 0,
      sender_name: sender?.username ?? '',
      sender_avatar: sender?.avatar ?? '',
      title: '',
      created_at: timeText(),
      extra_data: {},
      ...message,
    }
  }
}

/**
 * Creates messages for user 1, enough to fill three pages of the message list. The newest three, which have the
 * highest ids, are unread.
 */
export function seedNotifications(store: MessageSources) {
  const count = 48
  const messageOf = messageMaker(store)
  return tableOf(
    Array.from({ length: count }, (_, index): NotificationRow => ({
      ...messageOf(index),
      id: index + 1,
      is_read: index < count - 3 ? 1 : 0,
      created_at: hoursAgo((count - index - 0.9) * (count - index) * 0.5),
    })),
  )
}
