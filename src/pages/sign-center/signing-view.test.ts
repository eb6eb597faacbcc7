import { expect, it } from 'vitest'
import { signingProgress, signingView, type SigningData } from './signing-view'

const passed = { verify_status: 2, bank_phone_masked: '138****0000' }
const at = (local_status: number | string, more: Partial<SigningData> = {}): SigningData => ({
  isLoggedIn: true,
  settings: { enabled: true },
  status: { local_status },
  identity: {},
  ...more,
})
const noWork = { local_status: 0, sign_eligible: false, sign_eligible_reason: '先完成作品' }
const closed = { settings: { enabled: false, not_ready_reason: '下月开放' } }

it.each<[string, SigningData, string, string, unknown]>([
  [
    'an author who has not applied for a contract yet can apply for one',
    at(0),
    '成为签约作者',
    '提交签约申请',
    'apply',
  ],
  [
    'an author can apply for a contract if the service sends an application status that the app does not understand',
    at('无'),
    '成为签约作者',
    '提交签约申请',
    'apply',
  ],
  [
    'an author can apply for a contract if the service does not say whether they may',
    at(0, { status: { sign_eligible: null } }),
    '成为签约作者',
    '提交签约申请',
    'apply',
  ],
  [
    'an author without an approved work cannot apply for a contract',
    at(0, { status: noWork }),
    '先完成一部漫画作品',
    '暂不符合签约条件',
    { obstacle: '先完成作品' },
  ],
  [
    'an author whose application was accepted has to verify their identity',
    at(1),
    '签约资质审核已通过',
    '立即实名认证',
    'identify',
  ],
  [
    'an author with an accepted application and a verified identity can sign the contract',
    at(1, { identity: passed }),
    '待完成电子签署',
    '立即签署电子合同',
    'sign',
  ],
  [
    'an author whose contract is ready has to verify their identity before signing it',
    at('4'),
    '待完成电子签署',
    '立即签署电子合同',
    'identify',
  ],
  [
    'an author whose application was refused can apply again',
    at(3),
    '签约审核未通过',
    '重新申请签约',
    'apply',
  ],
  [
    'an author who has signed the contract has nothing left to do',
    at(6),
    '您已是签约作者',
    '已完成签约',
    { obstacle: '您已完成签约' },
  ],
  [
    'authors can neither apply nor sign while the service has disabled contracts',
    at(6, closed),
    '作者签约中心',
    '签约功能未开启',
    { obstacle: '下月开放' },
  ],
  [
    'a guest who opens the page for contracts is asked to log in, even while the service has disabled contracts',
    at(0, { isLoggedIn: false, ...closed }),
    '作者签约中心',
    '登录后签约',
    'login',
  ],
  [
    'authors can neither apply nor sign until the settings for contracts are loaded',
    at(0, { settings: undefined }),
    '作者签约中心',
    '加载中...',
    { obstacle: '加载中...' },
  ],
  [
    'if the status of the application for a contract failed to load, a button lets the author try again',
    at(0, { status: undefined, hasLoadFailed: true }),
    '作者签约中心',
    '加载失败，点击重试',
    'load',
  ],
  [
    'if the status of the identity check failed to load, a button lets the author try again',
    at(1, { identity: undefined, hasLoadFailed: true }),
    '作者签约中心',
    '加载失败，点击重试',
    'load',
  ],
  [
    'an author who has signed is shown as such even if the status of the identity check is missing',
    at(6, { identity: undefined }),
    '您已是签约作者',
    '已完成签约',
    expect.anything(),
  ],
])('%s', (_, signingData, title, buttonText, nextStep) =>
  expect(signingView(signingData)).toMatchObject({ title, buttonText, nextStep }),
)

it('a hint tells the author which phone number to sign with, or why they cannot sign', () => {
  const hintAt = (more: Partial<SigningData>) => signingView(at(1, { identity: passed, ...more })).hint
  expect(hintAt({})).toContain('请用银行预留手机号 138****0000登录')
  expect(hintAt({ identity: { verify_status: 2 } })).toContain('请用实名核验时填写的银行预留手机号登录')
  expect(hintAt({ status: { ...noWork, local_status: 4 } })).toBe('先完成作品')
  expect(hintAt(closed)).toBe('下月开放')
  expect(hintAt({ identity: {} })).toBe('')
})

const verified = { identity: passed }
it.each<[string, SigningData, string, number]>([
  [
    'shows no progress until the application status is loaded',
    at(0, { status: undefined, ...verified }),
    '-----',
    -1,
  ],
  ['shows no progress if the author has no approved work', at(0, { status: noWork }), '-----', -1],
  ['shows the application as the next step for an author with an approved work', at(0), '1----', 1],
  ['stays at the application while it is under review', at(2), '1----', 1],
  ['continues with the identity check once the application is accepted', at(1), '12---', 2],
  ['continues with the signature once the identity is verified', at(1, verified), '123--', 3],
  [
    'returns to the application if that was refused, but still shows the identity check as done',
    at(3, verified),
    '1-3--',
    1,
  ],
  ['shows all steps as done once the contract is signed', at(6), '12345', -1],
])('the step bar for signing a contract %s', (_, signingData, done, current) => {
  const steps = signingProgress(signingData)
  expect([
    steps.stepsDone.map((isDone, index) => (isDone ? index + 1 : '-')).join(''),
    steps.currentIndex,
  ]).toEqual([done, current])
})
