/*
 * Verifies an author's identity against the bank card details they submit, and reports how that
 * stands. Both requests ask obstacleOf first, so the reason shown to the user is the one that
 * would refuse a submission. Failures, the lock and the accepted data live in the user's identity
 * row.
 */
import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { creatorOf } from '../../creators/creators.ts'
import { admitted, identityOf, isIdentityVerified, signingOf } from '../signings.ts'

const maxFailuresPerDay = 3
const now = () => Math.floor(Date.now() / 1000)
/**
 * Keeps the given number of characters at both ends: 3 and 4 of an 11-digit phone leave four stars
 * between them. The text must have at least start + end characters, because repeat throws on a
 * negative count.
 */
const masked = (text: string, start: number, end: number) =>
  text.slice(0, start) + '*'.repeat(text.length - start - end) + text.slice(-end)

/** Returns why the user cannot verify their identity now, or an empty text if they can. */
function obstacleOf(call: Call) {
  const { fail_count, locked_until } = identityOf(call)
  if (isIdentityVerified(call)) return '您已完成实名核验'
  if (signingOf(call).local_status !== admitted) return '请先通过签约资质审核'
  if (locked_until > now()) return '核验失败次数过多，请稍后再试'
  return fail_count >= maxFailuresPerDay ? '今日核验次数已用完' : ''
}

function stateOf(call: Call) {
  const { store, user } = call
  const { fail_count, locked_until, passed } = identityOf(call)
  const obstacle = obstacleOf(call)
  const state = {
    can_submit: !obstacle,
    cannot_reason: obstacle,
    fail_count,
    locked: locked_until > now(),
    locked_until,
    remain_today: Math.max(maxFailuresPerDay - fail_count, 0),
  }
  if (!isIdentityVerified(call))
    return {
      ...state,
      verify_status: fail_count ? 3 : 0,
      verify_status_text: fail_count ? '核验失败' : '未核验',
    }
  // An author with a contract counts as verified even without stored data, so sample values fill
  // in here.
  const { name, idCard, bankCard, phone, at } = passed ?? {
    name: user.username,
    idCard: store.idCard,
    bankCard: '6222020000000187',
    phone: user.phone,
    at: now() - 3 * 86_400,
  }
  return {
    ...state,
    verify_status: 2,
    verify_status_text: '已核验',
    realname_name: name,
    id_card_masked: masked(idCard, 4, 4),
    bank_card_display: `尾号 ${bankCard.slice(-4)}`,
    bank_phone_masked: masked(phone, 3, 4),
    verified_at: at,
  }
}

export const realnameVerify: Endpoint = {
  get_verify_status: (call) => ok(stateOf(call)),

  submit_bank4: (call) => {
    const { store, body } = call
    const obstacle = obstacleOf(call)
    if (obstacle) throw new Refusal(obstacle)
    // Checked before the card number, so a missing consent costs no attempt.
    if (Number(body.agree) !== 1) throw new Refusal('请先同意授权书')
    const identity = identityOf(call)
    const idCard = String(body.id_card).toUpperCase()
    if (idCard !== store.idCard) {
      // The row changes before the refusal is thrown, so the attempt counts. The third failure
      // sets the lock 86,400 seconds ahead.
      if (++identity.fail_count >= maxFailuresPerDay) identity.locked_until = now() + 86_400
      throw new Refusal('身份证号与银行卡持卡人不一致')
    }
    const { real_name: name, bank_card: bankCard, bank_phone: phone } = body
    identity.passed = { name, idCard, bankCard, phone, at: now() }
    Object.assign(creatorOf(call), { realname_status: 2, bank_card_last4: String(bankCard).slice(-4) })
    return ok(stateOf(call), '核验通过')
  },
}
