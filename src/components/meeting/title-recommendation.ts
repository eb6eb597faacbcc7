import type { TitleSuggestion } from '@/api/records/world-story'

const recommendation = '(?:强烈)?推荐使用《[^《》]+》[这个书名]*，?\\s*'
const inBrackets = new RegExp(`^【([^】]+)】${recommendation}`)
const atStart = new RegExp(`^([^【】，。\\s]+)${recommendation}`)

const reasonIn = (text: string) => text.replace(/^因为/, '').trim()

/** Who recommends a title and why; a text in other words is the reason itself. */
export function parseTitleRecommendation(expression?: string | null) {
  const text = expression ?? ''
  const [phrase, speaker] = inBrackets.exec(text) ?? atStart.exec(text) ?? []
  return phrase && speaker
    ? { speaker, reason: reasonIn(text.slice(phrase.length)) }
    : { speaker: '', reason: text }
}

/** The same for a suggestion, which may name its speaker by itself. */
export function readSuggestion({ speaker, expression }: TitleSuggestion) {
  const parsed = parseTitleRecommendation(expression)
  const place = speaker ? (expression ?? '').indexOf(speaker) : -1
  if (!speaker || place < 0) return { ...parsed, speaker: speaker || parsed.speaker }
  const rest = expression!.slice(place + speaker.length)
  const reason = rest.replace(/^】?(?:(?:强烈)?推荐使用《[^》]+》(?:这个书名)?[，,]?\s*)?/, '')
  return { speaker, reason: reasonIn(reason) }
}
