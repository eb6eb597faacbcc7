import type { ArticleComment } from '@/api/records/article'
import { publicName } from '@/shell/public-name'

const excerptLength = 20

export const commenterName = ({ username, user_name }: Partial<ArticleComment>) =>
  publicName(username || user_name, '用户')

/** Returns the text that is sent as a reply. It starts with a quote of the answered comment: 回复 @小明：好的 | 谢谢 */
export const quoteReply = (target: ArticleComment, text: string) =>
  `回复 @${commenterName(target)}：${excerptOf(target.content)} | ${text}`

function excerptOf(content = '') {
  if (content.length <= excerptLength) return content
  // Cutting an emoji in half would make the whole text unreadable for the service.
  return `${content.slice(0, excerptLength).replace(/[\uD800-\uDBFF]$/, '')}...`
}

/**
 * Splits a reply that was written with `quoteReply` into the quote and the user's own text. If the reply contains a
 * line break, only the user name is split off, and the quote stays in `mainContent`.
 */
export function parseReplyQuote(text: string) {
  const [, user, quote, rest] =
    /^回复 @([^:：\n\r\u2028\u2029]*)[:：]([^|\n\r\u2028\u2029]*)\|(.*)$/.exec(text) ??
    /^回复 @([^:：\n\r\u2028\u2029]*)[:：]()(.*)$/s.exec(text) ??
    []
  return {
    hasQuote: user !== undefined,
    quoteUser: publicName(user, ''),
    quoteContent: quote?.trim() ?? '',
    mainContent: rest?.trim() ?? text,
  }
}

/**
 * In a reply such as 回复 @13800000000：好的, the user name may be a phone number. It is replaced by the name that
 * `publicName` returns.
 */
export const withPublicNames = (text: unknown) =>
  String(text ?? '').replace(/(回复 @)([^:：|\n]+)(?=[:：])/g, (_, prefix, name) => prefix + publicName(name))

/** Shortens a reply for lists of comments and messages: 回复 @小明：好的 | 谢谢 becomes 回复 @小明：谢谢. */
export function withoutQuote(text = '') {
  const { hasQuote, quoteUser, mainContent } = parseReplyQuote(text)
  return hasQuote ? `回复 @${quoteUser}：${mainContent}` : text
}
