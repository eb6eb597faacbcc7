import { expect, it } from 'vitest'
import { formatters, mistakeIn, type IdentityForm } from './identity-fields'
import { timeText } from './identity-texts'

it.each<[keyof typeof formatters, string, string]>([
  ['id_card', '110101 1990-0307 001x9', '11010119900307001X'],
  ['id_card', '1101a01', '110101'],
  ['bank_card', '6222-0200-0000-0018-7', '6222 0200 0000 0018 7'],
  ['bank_card', '6222 0200', '6222 0200'],
  ['bank_card', '12345678901234567890', '1234 5678 9012 3456 789'],
  ['bank_phone', '139 0000 0000', '13900000000'],
])('the field %s shows the typed text "%s" as "%s"', (name, typed, shown) =>
  expect(formatters[name](typed)).toBe(shown),
)

const right: IdentityForm = {
  real_name: '沈听澜',
  id_card: '11010119900307001X',
  bank_card: '6222 0200 0000 0187',
  bank_phone: '13900000000',
  agree: true,
}
it.each<[Partial<IdentityForm>, string | undefined]>([
  [{}, undefined],
  [{ id_card: '110101900307001' }, undefined],
  [{ real_name: '     ', id_card: '' }, '请输入真实姓名'],
  [{ real_name: '沈', id_card: '' }, '请输入真实姓名'],
  [{ id_card: '1101019003070011', bank_card: '' }, '请输入正确的身份证号'],
  [{ id_card: 'X1010119900307001X' }, '请输入正确的身份证号'],
  [{ bank_card: '6222 0200 0000 018' }, '请输入正确的银行卡号'],
  [{ bank_phone: '12900000000' }, '请输入正确的银行预留手机号'],
  [{ agree: false }, '请先阅读并同意《签约实名认证与稿费结算授权书》'],
])('a correct identity form with the changes %j shows the error: %s', (changes, mistake) =>
  expect(mistakeIn({ ...right, ...changes })).toBe(mistake),
)

it.each([
  ['2026-12-24 10:00:00', '2026-12-24 10:00:00'],
  [0, ''],
  ['', ''],
  [-5, ''],
  ['明天', ''],
])(
  'an identity check with the time %j shows the time %j (empty if the time is missing or invalid)',
  (value, text) => expect(timeText(value)).toBe(text),
)
it('a time that the service sends in seconds is shown as a date with hours and minutes', () =>
  expect(timeText(new Date(2026, 0, 2, 3, 4, 5).getTime() / 1000)).toBe('2026-01-02 03:04'))
