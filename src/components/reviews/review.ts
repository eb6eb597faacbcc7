import { readRadar } from './radar'
import { filled, numberIn, plainWords, readRecord, textIn, textsIn } from './read-values'

/** An AI's judgement of a text. What it has not said stays undefined: nothing is made up. */
export type AiReviewResult = ReturnType<typeof readMembers>

const readMembers = (record: Record<string, unknown>) => ({
  aiShare: numberIn(record.AI特征占比),
  humanShare: numberIn(record.人工特征占比),
  radar: readRadar(record.六维评分, { 当前: '当前版本' }),
  grade: textIn(record.评分等级),
  score: numberIn(record.综合评分),
  judgement: textIn(record.总体评价),
  strengths: textsIn(record.优点亮点),
  suggestions: textsIn(record.改进建议),
  readers: textIn(record.网文读者评价),
  closing: textIn(record.最终结语),
})

export const readReview = (value: unknown): AiReviewResult | undefined =>
  filled(readMembers(readRecord(value) ?? { 总体评价: plainWords(value) }))
