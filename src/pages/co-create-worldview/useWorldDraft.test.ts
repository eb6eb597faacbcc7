import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { api } from '@/api'
import type { Continent } from './geography/continents'
import { newPlan } from './plan'
import { useClickLock } from './useClickLock'
import { useSteps } from './useSteps'
import { useWorldDraft } from './useWorldDraft'

vi.mock('@/api', () => ({
  api: {
    createWorldDraft: vi.fn(),
    saveWorldLayout: vi.fn(),
    saveRuleInstances: vi.fn(),
    saveLevelSystem: vi.fn(),
  },
}))
vi.mock('@/shell/username-gate', () => ({ isDefaultUsername: () => false }))

const ok = (data?: object) => Promise.resolve({ code: 200, data })
const showMessage = vi.fn()
const rule = { option_id: 2, custom_name: '听雨诀', fields: {} }

beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(api.createWorldDraft).mockImplementation(() => ok({ worldview_id: 7 }))
  vi.mocked(api.saveWorldLayout).mockImplementation(() => ok({ id_mapping: { tmp_1: 51 } }))
  vi.mocked(api.saveRuleInstances).mockImplementation(() => ok())
})

/** Opens the geography step with two continents. The service returns an id for the first one only. */
function openGeography() {
  const plan = reactive(newPlan())
  const continent = (id: string, world_x_pct: number) =>
    ({ id, world_x_pct, world_y_pct: 0, width_pct: 20, height_pct: 20, is_tmp: true }) as Continent
  Object.assign(plan, { currentStep: 2, continents: [continent('tmp_1', 0), continent('tmp_2', 40)] })
  plan.ruleConfigs.power_sources[2] = rule
  const steps = useSteps(plan, {
    unsavedRuleNames: () => [],
    eraComplete: () => true,
    clickLock: { ...useClickLock(), tryClickLock: () => true },
    draft: useWorldDraft(plan, showMessage),
    moderateTexts: async () => true,
    showMessage,
  })
  return { plan, leave: steps.leaveGeographyStep }
}

test('a double tap creates only one draft of a world, and rules that the user removes later are also removed from the draft', async () => {
  const { plan, leave } = openGeography()
  await Promise.all([leave(), leave()])
  expect(plan.currentStep).toBe(3)
  expect(plan.continents.map(({ id }) => id)).toEqual([51, 'tmp_2'])

  Object.assign(plan, { currentStep: 2, ruleConfigs: { power_sources: {}, power_limits: {} } })
  await leave()
  expect(api.createWorldDraft).toHaveBeenCalledTimes(1)
  const [, layout] = vi.mocked(api.saveWorldLayout).mock.calls.map(([body]) => body as any)
  expect(layout.continents.map(({ id }: Continent) => id)).toEqual([51, 0])
  expect(vi.mocked(api.saveRuleInstances).mock.calls).toEqual([
    [{ worldview_id: 7, instances: [{ rule_type: 'power_source', ...rule }] }],
    [{ worldview_id: 7, instances: [] }],
  ])
})

test.each<
  [string, 'createWorldDraft' | 'saveWorldLayout' | 'saveRuleInstances', () => Promise<any>, string, number]
>([
  [
    'the draft of the world cannot be created, even if the service gives no reason',
    'createWorldDraft',
    () => Promise.reject(),
    '创建草稿失败',
    2,
  ],
  [
    'the draft of the world cannot be created, and why',
    'createWorldDraft',
    async () => ({ code: 500, msg: '太忙' }),
    '创建草稿失败：太忙',
    2,
  ],
  [
    'the layout of the world cannot be saved, even if the service gives no reason',
    'saveWorldLayout',
    async () => ({ code: 500 }),
    '保存世界布局失败：请重试',
    2,
  ],
  [
    'the layout of the world cannot be saved because of a network error',
    'saveWorldLayout',
    () => Promise.reject(new Error('HTTP 500')),
    '保存失败：网络错误',
    2,
  ],
  [
    'the rules of the world cannot be saved',
    'saveRuleInstances',
    async () => ({ code: 500 }),
    '规则保存失败，请返回上一步重试',
    3,
  ],
])(
  'when the user leaves the geography step of a new world, the app tells them if %s',
  async (_name, call, answer, text, step) => {
    vi.mocked(api[call]).mockImplementation(answer)
    const { plan, leave } = openGeography()
    await leave()
    expect(showMessage.mock.calls.map(([told]) => told)).toEqual([text])
    expect(plan.currentStep).toBe(step)
  },
)
