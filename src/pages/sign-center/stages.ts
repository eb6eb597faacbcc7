import type { SignStatus, VerifyStatus } from '@/api/records/signing'

/** How far an author has come, or one of their contracts: the service's numbers. */
export const stages = {
  none: 0,
  admitted: 1,
  underReview: 2,
  refused: 3,
  toSign: 4,
  stillToSign: 5,
  signed: 6,
  declined: 7,
  expired: 8,
  withdrawn: 9,
}
const { none, admitted, refused, toSign, stillToSign, signed, declined, expired, withdrawn } = stages

export const isSigned = (stage: unknown) => Number(stage) === signed
export const needsSignature = (stage: unknown) => [toSign, stillToSign].includes(Number(stage))
/** Between the admission and the signature. */
export const needsIdentity = (stage: number) => stage === admitted || needsSignature(stage)
export const hasEnded = (stage: unknown) => [refused, declined, expired, withdrawn].includes(Number(stage))
/** Of authors who have no application in force. */
export const mayApplyAt = (stage: number) => stage === none || hasEnded(stage)

export const isVerified = (identity?: VerifyStatus) => Number(identity?.verify_status) === 2
export const hasFailed = (identity?: VerifyStatus) => Number(identity?.verify_status) === 3

/** Whoever has been admitted and is known has a contract to sign. */
export function stageOf(status?: SignStatus, identity?: VerifyStatus) {
  const stage = Number(status?.local_status) || none
  return stage === admitted && isVerified(identity) ? toSign : stage
}
