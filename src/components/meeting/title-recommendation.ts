import type { TitleSuggestion } from '@/api/records/world-story'

const recommendationPattern = '(?:强烈)?推荐使用《[^《》]+》[这个书名]*，?\\s*'
const bracketedNamePattern = new RegExp(`^【([^】]+)】${recommendationPattern}`)
const plainNamePattern = new RegExp(`^([^【】，。\\s]+)${recommendationPattern}`)

const reasonIn = (text: string) => text.replace(/^因为/, '').trim()

/**
 * Splits a sentence such as 【林】推荐使用《长夜》，因为它应景 into the speaker and the reason. If the sentence has another form, all
 * of it counts as the reason.
 */
export function parseTitleRecommendation(expression?: string | null) {
  const text = expression ?? ''
  const [phrase, speaker] = bracketedNamePattern.exec(text) ?? plainNamePattern.exec(text) ?? []
  return phrase && speaker
    ? { speaker, reason: reasonIn(text.slice(phrase.length)) }
    : { speaker: '', reason: text }
}

/**
 * Returns the name of the character who recommends a title, and the reason. `expression` is a sentence that usually
 * contains both. If the service also sends the name as `speaker`, the name in the sentence is ignored.
 */
export function readRecommendation({ speaker, expression }: TitleSuggestion) {
  const parsed = parseTitleRecommendation(expression)
  const speakerIndex = speaker ? (expression ?? '').indexOf(speaker) : -1
  if (!speaker || speakerIndex < 0) return { ...parsed, speaker: speaker || parsed.speaker }
  const rest = expression!.slice(speakerIndex + speaker.length)
  const reason = rest.replace(/^】?(?:(?:强烈)?推荐使用《[^》]+》(?:这个书名)?[，,]?\s*)?/, '')
  return { speaker, reason: reasonIn(reason) }
}
