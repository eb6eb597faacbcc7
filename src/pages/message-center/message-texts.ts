import type { Notification } from '@/api/records/notification'
import { recordOrEmpty } from '@/api/replies'
import { withoutQuote } from '@/components/comments/reply-quote'
import { publicName } from '@/shell/public-name'

type Deed = 'like' | 'favorite' | 'comment'

/** What was done, by what it was done to. */
const deeds: Record<string, Record<Deed, string>> = {
  worldview: { like: '赞了你的世界', favorite: '收藏了你的世界', comment: '评论了你的世界' },
  worldview_comment: { like: '赞了你的评论', favorite: '收藏了你的故事', comment: '评论了你的世界' },
  story: { like: '赞了你的故事', favorite: '收藏了你的故事', comment: '评论了你的故事' },
  character: { like: '赞了你的角色', favorite: '收藏了你的角色', comment: '评论了你的角色' },
  character_comment: { like: '赞了你的角色', favorite: '收藏了你的故事', comment: '评论了你的角色' },
}
const deedsElsewhere = { like: '赞了你的评论', favorite: '收藏了你的故事', comment: '评论了你的故事' }

const news: Record<string, string> = {
  reply: '回复了你的评论',
  follow: '开始关注你了~',
  unfollow: '取消关注你了~',
}

/** Who has done what, and which words belong to it; the service itself goes without a name. */
export function messageTexts(message: Notification) {
  const { type = '', target_type = '', sender_name, title, extra_data } = message
  const content = withoutQuote(message.content)
  if (type === 'system') return { who: '', what: title || '系统通知', quote: content }
  const done = (deeds[target_type] ?? deedsElsewhere)[type as Deed]
  const answers = type === 'reply'
  return {
    who: publicName(sender_name, '用户'),
    what: done ?? news[type] ?? (title || '通知'),
    answered: answers ? withoutQuote(recordOrEmpty(extra_data).parent_content) : '',
    quote: answers ? content : '',
    text: done ? content : '',
  }
}
