/*
 * Takes an author from the application to the signed contract and reports each state on the way.
 * An application moves the status to 2; once it is admitted (1) and the identity is verified,
 * get_sign_link raises it to 4, and repeated calls of sync_sign_status end at 6. The status in the
 * signing row is the shared state from which the texts, contract and timeline are derived.
 */
import { ok, withoutLogin, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { daysAgo } from '../../core/times.ts'
import {
  admitted,
  contractOf,
  isIdentityVerified,
  canApply,
  ownContract,
  signed,
  signingOf,
  statusTexts,
  awaitingSignature,
  underReview,
} from '../signings.ts'

const pollsUntilSigned = 3

/**
 * Returns the steps of the author's application for a contract, the latest first. They are derived from its status.
 */
function timelineOf(call: Call) {
  const { local_status: status, reject_reason } = signingOf(call)
  // Steps that do not apply become false and are filtered out below. Status 3 leaves the
  // application and the rejection; status 6 leaves four steps, with the signature first after the
  // reversal.
  const steps = [
    status > 0 && { title: '提交签约申请', created_at_text: daysAgo(6) },
    status === 3 && { title: '资质审核未通过', remark: reject_reason, created_at_text: daysAgo(4) },
    status > 0 && ![2, 3].includes(status) && { title: '资质审核通过', created_at_text: daysAgo(4) },
    status >= awaitingSignature && {
      title: '实名核验通过',
      remark: '签约协议已生成',
      created_at_text: daysAgo(3),
    },
    status >= signed && { title: statusTexts[status], created_at_text: daysAgo(2) },
  ]
  return steps.filter(Boolean).reverse()
}

export const signCenter: Endpoint = {
  get_sign_center_config: withoutLogin(({ store }) => ok(store.signCenter)),

  get_my_sign_status: (call) => {
    const { local_status, sign_eligible, reject_reason } = signingOf(call)
    return ok({
      local_status,
      sign_eligible,
      sign_eligible_reason: sign_eligible
        ? ''
        : '您还没有通过平台审核的漫画作品，完成创作并提交审核后即可申请签约。',
      reject_reason: local_status === 3 ? reject_reason : '',
      contract_no: contractOf(call)?.contract_no ?? '',
      sign_status_text: statusTexts[local_status],
      words_status_text:
        local_status < awaitingSignature ? '' : local_status < signed ? '等待签署' : '流程已结束',
      sign_end_date: [4, 5].includes(local_status) ? daysAgo(-7).slice(0, 10) : '',
      timeline: timelineOf(call),
    })
  },

  list_my_contracts: (call) => {
    const contract = contractOf(call)
    return ok({ list: contract ? [{ ...contract, created_at_text: daysAgo(3) }] : [] })
  },

  apply_sign: (call) => {
    const signing = signingOf(call)
    if (!signing.sign_eligible) throw new Refusal('您还没有通过平台审核的漫画作品')
    // A new application is open to authors without one and after a rejection, refusal, expiry or
    // withdrawal, but not while one is running or signed.
    if (!canApply(signing)) throw new Refusal('您已提交过签约申请')
    signing.local_status = underReview
    return ok({ message: '签约申请已提交，请等待平台审核', need_sign: false })
  },

  get_sign_link: (call) => {
    const signing = signingOf(call)
    const isOpen = [admitted, awaitingSignature, 5].includes(signing.local_status)
    if (!isOpen || !isIdentityVerified(call)) throw new Refusal('当前没有待签署的合同')
    // Raises 1 to 4 but keeps 5. This has to happen before ownContract, which refuses any status
    // below 4.
    signing.local_status = Math.max(signing.local_status, awaitingSignature)
    signing.polls = 0
    return ok({ url: `${call.origin}/__service/signing?contract=${ownContract(call).contract_no}` })
  },

  sync_sign_status: (call) => {
    const signing = signingOf(call)
    // Polls are counted only after the link was opened. The third one signs the contract, and
    // deleting the counter makes later calls report the status without changing it.
    if (signing.polls !== undefined && ++signing.polls >= pollsUntilSigned) {
      signing.local_status = signed
      delete signing.polls
    }
    return ok({ local_status: signing.local_status })
  },

  get_contract_download: (call) => {
    const { id, contract_no } = ownContract(call)
    if (id !== Number(call.body.contract_id)) throw new Refusal('合同不存在', 404)
    return ok({ url: `${call.origin}/__service/contract?contract=${contract_no}` })
  },
}
