import type { VerifyStatus } from '@/api/records/signing'
import { formatDateTimeShort } from '@/shell/formatters'
import { needsIdentity, stages } from '../stages'

/**
 * Explains why authors cannot verify their identity yet: their application for a contract was not accepted so far.
 */
export const notYetText = (stage: number) =>
  stage === stages.underReview ? '资质审核中，暂不可核验' : '请先通过签约资质审核'

/** Returns why the author cannot open the form for the identity check, or an empty text if they can. */
export function obstacleOf(stage: number, { can_submit, cannot_reason }: VerifyStatus) {
  if (!needsIdentity(stage)) return notYetText(stage)
  return can_submit ? '' : cannot_reason || '当前不可提交核验'
}

export function buttonText(stage: number, { can_submit, cannot_reason }: VerifyStatus) {
  if (!needsIdentity(stage)) return notYetText(stage)
  return can_submit ? '立即实名核验' : cannot_reason || '暂不可核验'
}

/**
 * Formats a time of the service, which is either a number of seconds since 1970 or a finished text such as
 * "2026-12-24 10:00:00".
 */
export function timeText(value: unknown): string {
  const text = String(value ?? '')
  if (text.indexOf('-') > 0) return text
  return Number(text) > 0 ? formatDateTimeShort(text) : ''
}
