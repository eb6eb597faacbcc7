import { readRadar } from './radar'
import { undefinedIfEmpty, numberIn, plainText, readRecord, textIn, textsIn } from './read-values'

/**
 * What AI says about a text. Parts that are missing in the reply are undefined, and are not shown.
 *
 * Do not rename the fields: reviews are stored on the device.
 */
export type AiReviewResult = ReturnType<typeof readFields>

const readFields = (record: Record<string, unknown>) => ({
  aiShare: numberIn(record.AI特征占比),
  humanShare: numberIn(record.人工特征占比),
  radar: readRadar(record.六维评分, { 当前: '当前版本' }),
  grade: textIn(record.评分等级),
  score: numberIn(record.综合评分),
  judgement: textIn(record.总体评价),
  strengths: textsIn(record.优点亮点),
  suggestions: textsIn(record.改进建议),
  /** What readers of web novels would say about the text. */
  readers: textIn(record.网文读者评价),
  closing: textIn(record.最终结语),
})

export const readReview = (value: unknown): AiReviewResult | undefined =>
  undefinedIfEmpty(readFields(readRecord(value) ?? { 总体评价: plainText(value) }))
