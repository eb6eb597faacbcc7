import type { TitleSuggestion } from '@/api/records/world-story'

const recommendation = '(?:强烈)?推荐使用《[^《》]+》[这个书名]*，?\\s*'
const inBrackets = new RegExp(`^【([^】]+)】${recommendation}`)
const atStart = new RegExp(`^([^【】，。\\s]+)${recommendation}`)

const reasonIn = (text: string) => text.replace(/^因为/, '').trim()

/**
 * Splits a sentence such as 【林】推荐使用《长夜》，因为它应景 into the speaker and the reason. If the sentence has another form, all
 * of it counts as the reason.
 */
export function parseTitleRecommendation(expression?: string | null) {
  const text = expression ?? ''
  const [phrase, speaker] = inBrackets.exec(text) ?? atStart.exec(text) ?? []
  return phrase && speaker
    ? { speaker, reason: reasonIn(text.slice(phrase.length)) }
    : { speaker: '', reason: text }
}

/**
 * Returns who recommends a title, and why. The `speaker` field of the suggestion is preferred to the name in its
 * sentence.
 */
export function readSuggestion({ speaker, expression }: TitleSuggestion) {
  const parsed = parseTitleRecommendation(expression)
  const speakerIndex = speaker ? (expression ?? '').indexOf(speaker) : -1
  if (!speaker || speakerIndex < 0) return { ...parsed, speaker: speaker || parsed.speaker }
  const rest = expression!.slice(speakerIndex + speaker.length)
  const reason = rest.replace(/^】?(?:(?:强烈)?推荐使用《[^》]+》(?:这个书名)?[，,]?\s*)?/, '')
  return { speaker, reason: reasonIn(reason) }
}
