import type { VerifyStatus } from '@/api/records/signing'
import { formatDateTimeShort } from '@/shell/formatters'
import { needsIdentity, stages } from '../stages'

/** Of a stage at which nobody is checked. */
export const notYet = (stage: number) =>
  stage === stages.underReview ? '资质审核中，暂不可核验' : '请先通过签约资质审核'

/** Why the form does not open; empty when it does. */
export function obstacleOf(stage: number, { can_submit, cannot_reason }: VerifyStatus) {
  if (!needsIdentity(stage)) return notYet(stage)
  return can_submit ? '' : cannot_reason || '当前不可提交核验'
}

export function buttonOf(stage: number, { can_submit, cannot_reason }: VerifyStatus) {
  if (!needsIdentity(stage)) return notYet(stage)
  return can_submit ? '立即实名核验' : cannot_reason || '暂不可核验'
}

/** Epoch seconds, or a date as it stands. */
export function timeText(value: unknown): string {
  const text = String(value ?? '')
  if (text.indexOf('-') > 0) return text
  return Number(text) > 0 ? formatDateTimeShort(text) : ''
}
