import type { AssistantCard, CardParagraph } from './read-cards'

const verdictTitles = ['审查结论', '总体结论', '审查总评', '总体评价', '总评', '未发现明显问题']
const noProblem = /^(?:本段|选中的?文字)?\s*(?:未发现|没有)(?:明显|需要修改的)?问题[。！!]?$/

export interface Review {
  isClear: boolean
  /** What is said of the passage as a whole. */
  summary: CardParagraph[]
  items: AssistantCard[]
}

/** A passage reviewed: a verdict, and advice for single places. */
export function readReview(cards: AssistantCard[], text: string, areServerCards: boolean): Review {
  const [first, ...others] = cards
  const isVerdict =
    first !== undefined &&
    (verdictTitles.includes(first.title) ||
      (!first.title && others.length > 0 && first.paragraphs.every(({ label }) => !label)))
  const items = isVerdict ? others : cards
  const isClear =
    (areServerCards && isVerdict && first.title === '审查结论' && !items.length) ||
    noProblem.test(text.trim())
  return { isClear, summary: isVerdict ? first.paragraphs : [], items }
}

export const withoutNumber = (title: string) => title.replace(/^\d+[.．、]\s*/, '')

const gist = /概述|简述|要点|核心|摘要|一句话/
const longestSummary = 92

/** One line for the list. */
export function summaryOf({ paragraphs }: AssistantCard) {
  const filled = paragraphs.filter(({ text }) => text)
  const { text = '' } = filled.find(({ label }) => gist.test(label)) ?? filled[0] ?? {}
  const line = [...text.replace(/\s+/g, ' ').trim()]
  return line.length > longestSummary ? `${line.slice(0, longestSummary).join('')}…` : line.join('')
}

/** Advice as plain text, to be copied or handed to a new generation. */
export const cardsAsText = (cards: AssistantCard[]) =>
  cards
    .map(({ title, paragraphs }) =>
      [title, ...paragraphs.map(({ label, text }) => (label ? `${label}：${text}` : text))]
        .filter(Boolean)
        .join('\n'),
    )
    .join('\n\n')
    .trim()
