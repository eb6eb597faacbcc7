import type { Notification } from '@/api/records/notification'
import { recordOrEmpty } from '@/api/replies'
import { withoutQuote } from '@/components/comments/reply-quote'
import { publicName } from '@/shell/public-name'

type Reaction = 'like' | 'favorite' | 'comment'

/** The texts for a like, a favourite and a comment, by the kind of content that received it. */
const reactionTexts: Record<string, Record<Reaction, string>> = {
  worldview: { like: '赞了你的世界', favorite: '收藏了你的世界', comment: '评论了你的世界' },
  worldview_comment: { like: '赞了你的评论', favorite: '收藏了你的故事', comment: '评论了你的世界' },
  story: { like: '赞了你的故事', favorite: '收藏了你的故事', comment: '评论了你的故事' },
  character: { like: '赞了你的角色', favorite: '收藏了你的角色', comment: '评论了你的角色' },
  character_comment: { like: '赞了你的角色', favorite: '收藏了你的故事', comment: '评论了你的角色' },
}
const defaultReactionTexts = { like: '赞了你的评论', favorite: '收藏了你的故事', comment: '评论了你的故事' }

const otherTexts: Record<string, string> = {
  reply: '回复了你的评论',
  follow: '开始关注你了~',
  unfollow: '取消关注你了~',
}

/**
 * Returns the texts of a message: who did what, and the comments that belong to it. System messages have no sender.
 */
export function messageTexts(message: Notification) {
  const { type = '', target_type = '', sender_name, title, extra_data } = message
  const content = withoutQuote(message.content)
  if (type === 'system') return { sender: '', action: title || '系统通知', framedText: content }
  const reactionText = (reactionTexts[target_type] ?? defaultReactionTexts)[type as Reaction]
  const isReply = type === 'reply'
  return {
    sender: publicName(sender_name, '用户'),
    action: reactionText ?? otherTexts[type] ?? (title || '通知'),
    ownComment: isReply ? withoutQuote(recordOrEmpty(extra_data).parent_content) : '',
    framedText: isReply ? content : '',
    plainText: reactionText ? content : '',
  }
}
