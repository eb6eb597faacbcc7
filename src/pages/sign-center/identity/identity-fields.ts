import { cleanNumber, cleanPhoneNumber } from '@/composables/clean-number'

export interface IdentityForm {
  real_name: string
  id_card: string
  /** The number of the bank card, with a space after every four digits. */
  bank_card: string
  bank_phone: string
  agree: boolean
}

/** The length of the longest possible number in each field, without spaces. */
export const maxLengths = { id_card: 18, bank_card: 19, bank_phone: 11 }

/**
 * Each function corrects a number while the user types it: it removes letters and signs that cannot be part of the
 * number, and groups the digits of a bank card.
 */
export const formatters = {
  id_card: (text: string) => cleanNumber(text.toUpperCase().replace(/[^\dX]/g, ''), maxLengths.id_card),
  bank_card: (text: string) =>
    cleanNumber(text.replace(/\D/g, ''), maxLengths.bank_card).replace(/\d{4}(?=\d)/g, '$& '),
  bank_phone: cleanPhoneNumber,
}

export const requestBody = (form: IdentityForm) => ({
  real_name: form.real_name.trim(),
  id_card: form.id_card.trim(),
  bank_card: form.bank_card.replace(/\D/g, ''),
  bank_phone: form.bank_phone.trim(),
  agree: 1,
})

/** Returns the first mistake in the form as a text for the user, or undefined if the form can be sent. */
export function mistakeIn(form: IdentityForm): string | undefined {
  const { real_name, id_card, bank_card, bank_phone } = requestBody(form)
  if (real_name.length < 2) return '请输入真实姓名'
  if (!/^(\d{17}[\dX]|\d{15})$/i.test(id_card)) return '请输入正确的身份证号'
  if (!/^\d{16,19}$/.test(bank_card)) return '请输入正确的银行卡号'
  if (!/^1[3-9]\d{9}$/.test(bank_phone)) return '请输入正确的银行预留手机号'
  if (!form.agree) return '请先阅读并同意《签约实名认证与稿费结算授权书》'
}
