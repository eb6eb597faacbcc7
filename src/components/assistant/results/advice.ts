import type { AssistantCard, CardParagraph } from './read-cards'

const verdictTitles = ['审查结论', '总体结论', '审查总评', '总体评价', '总评', '未发现明显问题']
const noProblemPattern = /^(?:本段|选中的?文字)?\s*(?:未发现|没有)(?:明显|需要修改的)?问题[。！!]?$/

export interface Review {
  hasNoProblems: boolean
  /** The paragraphs about the selected passage as a whole. */
  summary: CardParagraph[]
  advice: AssistantCard[]
}

/**
 * Divides AI's review of a selected passage into a verdict and advice for single sentences. `cards` are the parts of
 * the review, each with a title. `areServerCards` is false if the app itself has divided the text into cards.
 */
export function readReview(cards: AssistantCard[], text: string, areServerCards: boolean): Review {
  const [first, ...others] = cards
  const isVerdict =
    first !== undefined &&
    (verdictTitles.includes(first.title) ||
      (!first.title && others.length > 0 && first.paragraphs.every(({ label }) => !label)))
  const advice = isVerdict ? others : cards
  const hasNoProblems =
    (areServerCards && isVerdict && first.title === '审查结论' && !advice.length) ||
    noProblemPattern.test(text.trim())
  return { hasNoProblems, summary: isVerdict ? first.paragraphs : [], advice }
}

export const withoutNumber = (title: string) => title.replace(/^\d+[.．、]\s*/, '')

const summaryLabels = /概述|简述|要点|核心|摘要|一句话/
const maxSummaryLength = 92

/** Returns the main point of a piece of advice in one line, for the list of advice. */
export function mainPointOf({ paragraphs }: AssistantCard) {
  const filled = paragraphs.filter(({ text }) => text)
  const { text = '' } = filled.find(({ label }) => summaryLabels.test(label)) ?? filled[0] ?? {}
  const characters = [...text.replace(/\s+/g, ' ').trim()]
  return characters.length > maxSummaryLength
    ? `${characters.slice(0, maxSummaryLength).join('')}…`
    : characters.join('')
}

/** Returns a paragraph of a card with its label. In a numbered list, the label is only a number, such as `1.`. */
function withLabel({ label, text }: CardParagraph) {
  if (!label) return text
  return /^\d+[.)、]$/.test(label) ? `${label} ${text}` : `${label}：${text}`
}

/**
 * Returns the cards with AI's advice as plain text. The user can copy it, or have the chapter written again with it.
 */
export const cardsAsText = (cards: AssistantCard[]) =>
  cards
    .map(({ title, paragraphs }) => [title, ...paragraphs.map(withLabel)].filter(Boolean).join('\n'))
    .join('\n\n')
    .trim()
