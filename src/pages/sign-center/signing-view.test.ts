import { expect, it } from 'vitest'
import { signingSteps, signingView, type Situation } from './signing-view'

const passed = { verify_status: 2, bank_phone_masked: '138****0000' }
const at = (local_status: number | string, more: Partial<Situation> = {}): Situation => ({
  isSignedIn: true,
  settings: { enabled: true },
  status: { local_status },
  identity: {},
  ...more,
})
const noWork = { local_status: 0, sign_eligible: false, sign_eligible_reason: '先完成作品' }
const closed = { settings: { enabled: false, not_ready_reason: '下月开放' } }

it.each<[string, Situation, string, string, unknown]>([
  ['an author without an application can apply', at(0), '成为签约作者', '提交签约申请', 'apply'],
  [
    'a status that is not a number counts as no application',
    at('无'),
    '成为签约作者',
    '提交签约申请',
    'apply',
  ],
  [
    'an author can apply unless the service forbids it',
    at(0, { status: { sign_eligible: null } }),
    '成为签约作者',
    '提交签约申请',
    'apply',
  ],
  [
    'an author without an approved work cannot apply',
    at(0, { status: noWork }),
    '先完成一部漫画作品',
    '暂不符合签约条件',
    { obstacle: '先完成作品' },
  ],
  [
    'an accepted author has to verify their identity',
    at(1),
    '签约资质审核已通过',
    '立即实名认证',
    'identify',
  ],
  [
    'an accepted and verified author can sign',
    at(1, { identity: passed }),
    '待完成电子签署',
    '立即签署电子合同',
    'sign',
  ],
  [
    'an author with a contract has to verify their identity before signing',
    at('4'),
    '待完成电子签署',
    '立即签署电子合同',
    'identify',
  ],
  ['a refused author can apply again', at(3), '签约审核未通过', '重新申请签约', 'apply'],
  [
    'an author who has signed has nothing left to do',
    at(6),
    '您已是签约作者',
    '已完成签约',
    { obstacle: '您已完成签约' },
  ],
  [
    'nothing can be done while contracts are disabled',
    at(6, closed),
    '作者签约中心',
    '签约功能未开启',
    { obstacle: '下月开放' },
  ],
  [
    'a guest has to log in first',
    at(0, { isSignedIn: false, ...closed }),
    '作者签约中心',
    '登录后签约',
    'login',
  ],
  [
    'nothing can be done until the settings are loaded',
    at(0, { settings: undefined }),
    '作者签约中心',
    '加载中...',
    { obstacle: '加载中...' },
  ],
  [
    'an application status that failed to load can be retried',
    at(0, { status: undefined, hasLoadFailed: true }),
    '作者签约中心',
    '加载失败，点击重试',
    'load',
  ],
  [
    'an identity status that failed to load can be retried',
    at(1, { identity: undefined, hasLoadFailed: true }),
    '作者签约中心',
    '加载失败，点击重试',
    'load',
  ],
  [
    'an author who has signed needs no identity status',
    at(6, { identity: undefined }),
    '您已是签约作者',
    '已完成签约',
    expect.anything(),
  ],
])('%s', (_, situation, title, button, nextStep) =>
  expect(signingView(situation)).toMatchObject({ title, button, nextStep }),
)

it('a hint names the phone number for signing, or the reason why signing is impossible', () => {
  const hintAt = (more: Partial<Situation>) => signingView(at(1, { identity: passed, ...more })).hint
  expect(hintAt({})).toContain('请用银行预留手机号 138****0000登录')
  expect(hintAt({ identity: { verify_status: 2 } })).toContain('请用实名核验时填写的银行预留手机号登录')
  expect(hintAt({ status: { ...noWork, local_status: 4 } })).toBe('先完成作品')
  expect(hintAt(closed)).toBe('下月开放')
  expect(hintAt({ identity: {} })).toBe('')
})

const verified = { identity: passed }
it.each<[string, Situation, string, number]>([
  ['shows no progress until the status is loaded', at(0, { status: undefined, ...verified }), '-----', -1],
  ['shows no progress without an approved work', at(0, { status: noWork }), '-----', -1],
  ['continues with the application', at(0), '1----', 1],
  ['stays at the application while it is under review', at(2), '1----', 1],
  ['continues with the identity check once the application is accepted', at(1), '12---', 2],
  ['continues with the signature once the identity is verified', at(1, verified), '123--', 3],
  [
    'returns to the application if that is refused, and keeps the identity check',
    at(3, verified),
    '1-3--',
    1,
  ],
  ['shows all steps as done after the signature', at(6), '12345', -1],
])('the step bar %s', (_, situation, done, current) => {
  const steps = signingSteps(situation)
  expect([steps.done.map((isDone, index) => (isDone ? index + 1 : '-')).join(''), steps.current]).toEqual([
    done,
    current,
  ])
})
