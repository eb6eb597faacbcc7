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
  ['no application', at(0), '成为签约作者', '提交签约申请', 'apply'],
  ['a status that is no number', at('无'), '成为签约作者', '提交签约申请', 'apply'],
  ['nobody says no', at(0, { status: { sign_eligible: null } }), '成为签约作者', '提交签约申请', 'apply'],
  [
    'no work',
    at(0, { status: noWork }),
    '先完成一部漫画作品',
    '暂不符合签约条件',
    { obstacle: '先完成作品' },
  ],
  ['admitted', at(1), '签约资质审核已通过', '立即实名认证', 'identify'],
  ['admitted and known', at(1, { identity: passed }), '待完成电子签署', '立即签署电子合同', 'sign'],
  ['a contract of somebody unknown', at('4'), '待完成电子签署', '立即签署电子合同', 'identify'],
  ['refused', at(3), '签约审核未通过', '重新申请签约', 'apply'],
  ['signed', at(6), '您已是签约作者', '已完成签约', { obstacle: '您已完成签约' }],
  ['closed', at(6, closed), '作者签约中心', '签约功能未开启', { obstacle: '下月开放' }],
  ['a guest', at(0, { isSignedIn: false, ...closed }), '作者签约中心', '登录后签约', 'login'],
  [
    'settings unknown',
    at(0, { settings: undefined }),
    '作者签约中心',
    '加载中...',
    { obstacle: '加载中...' },
  ],
  [
    'state unknown',
    at(0, { status: undefined, hasFailed: true }),
    '作者签约中心',
    '加载失败，点击重试',
    'load',
  ],
  [
    'perhaps known',
    at(1, { identity: undefined, hasFailed: true }),
    '作者签约中心',
    '加载失败，点击重试',
    'load',
  ],
  [
    'signed, the check unknown',
    at(6, { identity: undefined }),
    '您已是签约作者',
    '已完成签约',
    expect.anything(),
  ],
])('%s', (_, situation, title, button, next) =>
  expect(signingView(situation)).toMatchObject({ title, button, next }),
)

it('warns of the other browser, unless there is something worse to say', () => {
  const hintAt = (more: Partial<Situation>) => signingView(at(1, { identity: passed, ...more })).hint
  expect(hintAt({})).toContain('请用银行预留手机号 138****0000登录')
  expect(hintAt({ identity: { verify_status: 2 } })).toContain('请用实名核验时填写的银行预留手机号登录')
  expect(hintAt({ status: { ...noWork, local_status: 4 } })).toBe('先完成作品')
  expect(hintAt(closed)).toBe('下月开放')
  expect(hintAt({ identity: {} })).toBe('')
})

const known = { identity: passed }
it.each<[string, Situation, string, number]>([
  ['unknown', at(0, { status: undefined, ...known }), '-----', -1],
  ['no work', at(0, { status: noWork }), '-----', -1],
  ['no application', at(0), '1----', 1],
  ['under review', at(2), '1----', 1],
  ['admitted', at(1), '12---', 2],
  ['admitted and known', at(1, known), '123--', 3],
  ['known, and refused since', at(3, known), '1-3--', 1],
  ['signed', at(6), '12345', -1],
])('steps: %s', (_, situation, done, current) => {
  const steps = signingSteps(situation)
  expect([steps.done.map((isDone, index) => (isDone ? index + 1 : '-')).join(''), steps.current]).toEqual([
    done,
    current,
  ])
})
