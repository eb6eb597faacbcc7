import { recordOrEmpty } from '@/api/replies'
import { readRadar } from './radar'
import { undefinedIfEmpty, numberIn, plainText, readRecord, textIn, textsIn } from './read-values'

export const versionKeys = ['a', 'b'] as const
export type VersionKey = (typeof versionKeys)[number]
export const versionNames: Record<VersionKey, string> = { a: '版本A', b: '版本B' }

function readVerdict(value: unknown) {
  const verdict = recordOrEmpty(value)
  const scores = recordOrEmpty(verdict.综合评分)
  return undefinedIfEmpty({
    winner: textIn(verdict.胜出版本),
    scores: undefinedIfEmpty({ a: numberIn(scores.版本A), b: numberIn(scores.版本B) }),
    comment: textIn(verdict.一句话点评),
  })
}

function readVersionReview(value: unknown) {
  const review = recordOrEmpty(value)
  return undefinedIfEmpty({
    summary: textIn(review.总体评价),
    quotes: textsIn(review.亮点金句),
    suggestions: textsIn(review.优化建议),
  })
}

function readRecommendation(value: unknown) {
  const recommendation = recordOrEmpty(value)
  return undefinedIfEmpty({
    version: textIn(recommendation.主推荐),
    reason: textIn(recommendation.推荐理由),
    alternative: textIn(recommendation.备选方案),
  })
}

const readFields = (record: Record<string, unknown>) => ({
  verdict: readVerdict(record.智选结论),
  radar: readRadar(record.六维评分, { 版本A: versionNames.a, 版本B: versionNames.b }),
  /** The reviews of version A and version B. */
  cards: undefinedIfEmpty({ a: readVersionReview(record.版本A点评), b: readVersionReview(record.版本B点评) }),
  differences: textsIn(record.关键差异),
  recommendation: readRecommendation(record.最终推荐),
})

/**
 * What AI says about two versions of a text.
 *
 * Do not rename the fields: comparisons are stored on the device.
 */
export type VersionCompareResult = Partial<ReturnType<typeof readFields>> & {
  /** The whole reply, if AI has replied with plain text. The other fields are then missing. */
  words?: string
}

export function readComparison(value: unknown): VersionCompareResult | undefined {
  const plainReply = plainText(value)
  return plainReply ? { words: plainReply } : undefinedIfEmpty(readFields(readRecord(value) ?? {}))
}
