import type { SignStatus, VerifyStatus } from '@/api/records/signing'

/** The numbers that the service uses for the progress of an author's application and for the state of a contract. */
export const stages = {
  none: 0,
  applicationAccepted: 1,
  underReview: 2,
  refused: 3,
  toSign: 4,
  alsoToSign: 5,
  signed: 6,
  declined: 7,
  expired: 8,
  withdrawn: 9,
}
const { none, applicationAccepted, refused, toSign, alsoToSign, signed, declined, expired, withdrawn } =
  stages

export const isContractSigned = (stage: unknown) => Number(stage) === signed
export const needsSignature = (stage: unknown) => [toSign, alsoToSign].includes(Number(stage))
/**
 * Whether authors have to verify their identity at this stage: their application was accepted, but they have not
 * signed yet.
 */
export const needsIdentity = (stage: number) => stage === applicationAccepted || needsSignature(stage)
export const hasEnded = (stage: unknown) => [refused, declined, expired, withdrawn].includes(Number(stage))
/**
 * Whether authors can apply at this stage: they have no application, or the last one has ended without a signature.
 */
export const mayApplyAt = (stage: number) => stage === none || hasEnded(stage)

export const isVerified = (identity?: VerifyStatus) => Number(identity?.verify_status) === 2
export const hasFailedVerification = (identity?: VerifyStatus) => Number(identity?.verify_status) === 3

/**
 * Returns how far the author has come on the way to a contract, as one of `stages`. After the identity check, the
 * author can sign, but the service still sends `applicationAccepted`. So `toSign` is returned instead.
 */
export function stageOf(status?: SignStatus, identity?: VerifyStatus) {
  const stage = Number(status?.local_status) || none
  return stage === applicationAccepted && isVerified(identity) ? toSign : stage
}
