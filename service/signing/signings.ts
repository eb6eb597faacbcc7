import { Refusal, type Call } from '../core/call.ts'
import type { IdentityRow, SigningRow } from './rows.ts'

export const statusTexts = [
  '未签约',
  '待实名核验',
  '资质审核中',
  '审核未通过',
  '待电子签署',
  '待电子签署',
  '已签约',
  '已拒签',
  '已过期',
  '已撤回',
]
export const admitted = 1
export const underReview = 2
export const awaitingSignature = 4
export const signed = 6

export const signingOf = ({ store, user }: Pick<Call, 'store' | 'user'>): SigningRow =>
  (store.signings[user.id] ??= { local_status: 0, sign_eligible: false, reject_reason: '' })

export const identityOf = ({ store, user }: Call): IdentityRow =>
  (store.identities[user.id] ??= { fail_count: 0, locked_until: 0 })

/**
 * Whether the author's identity is verified. Once a contract has been offered for signature, the identity counts as
 * verified, even if no verification is stored.
 */
export const isIdentityVerified = (call: Call) =>
  Boolean(identityOf(call).passed) || signingOf(call).local_status >= awaitingSignature

export const canApply = ({ local_status }: SigningRow) => [0, 3, 7, 8, 9].includes(local_status)

/** Returns the author's contract. In this service an author has at most one. */
export function contractOf(call: Call) {
  const { local_status } = signingOf(call)
  if (local_status < awaitingSignature) return undefined
  return {
    id: 700 + call.user.id,
    title: String(call.store.signCenter.config.contract_title),
    status: local_status,
    status_text: statusTexts[local_status],
    contract_no: `QY2026${String(call.user.id).padStart(6, '0')}`,
    can_view: local_status === signed,
    has_words: true,
  }
}

export function ownContract(call: Call) {
  const contract = contractOf(call)
  if (!contract) throw new Refusal('合同不存在', 404)
  return contract
}
