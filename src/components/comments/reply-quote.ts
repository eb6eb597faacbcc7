import type { ArticleComment } from '@/api/records/article'
import { publicName } from '@/shell/public-name'

const excerptLength = 20

export const commenterName = ({ username, user_name }: Partial<ArticleComment>) =>
  publicName(username || user_name, '用户')

/** What is answered travels in the text of the answer: 回复 @小明：好的 | 谢谢 */
export const quoteReply = (target: ArticleComment, text: string) =>
  `回复 @${commenterName(target)}：${excerptOf(target.content)} | ${text}`

function excerptOf(content = '') {
  if (content.length <= excerptLength) return content
  // Half an emoji would make the whole text unreadable for the service.
  return `${content.slice(0, excerptLength).replace(/[\uD800-\uDBFF]$/, '')}...`
}

/** Takes such a text apart. One with a line break keeps only the name apart from what was written. */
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

/** As others may read it: it names whoever is answered as the service does, maybe by their phone number. */
export const withPublicNames = (text: unknown) =>
  String(text ?? '').replace(
    /(回复 @)([^:：|\n]+)(?=[:：])/g,
    (_, answers, name) => answers + publicName(name),
  )

/** As it reads where nothing stands beside it. */
export function withoutQuote(text = '') {
  const { hasQuote, quoteUser, mainContent } = parseReplyQuote(text)
  return hasQuote ? `回复 @${quoteUser}：${mainContent}` : text
}
