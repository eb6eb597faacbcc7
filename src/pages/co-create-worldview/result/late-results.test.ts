import { expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { api } from '@/api'
import { createPaidRequest } from '@/composables/create-paid-request'
import { useWorldMap } from '../map/useWorldMap'
import { newPlan, stepNumbers } from '../plan'
import { useClickLock } from '../useClickLock'
import { useWorldText } from '../world-text/useWorldText'
import { useGeneration } from './useGeneration'

vi.mock('@/api', () => ({ api: { checkImageTaskStatusApi: vi.fn(), getWorldviewDetail: vi.fn() } }))

const { rules, geography, style, confirm } = stepNumbers
const map = { creationResult: { map_url: '/map.png' } }
const text = { creationResult: { description: '潮水退去' } }

test.each([
  ['map', rules, { ...map, currentStep: rules }],
  ['map', geography, { ...map, currentStep: geography }],
  ['map', style, { ...map, currentStep: confirm }],
  ['text', rules, { ...text, currentStep: rules, resultPhase: 'idle' }],
  ['text', confirm, { ...text, currentStep: confirm, resultPhase: 'text_done' }],
])(
  'a late %s that arrives in step %i does not take the user past rules and continents that are not saved yet',
  async (kind, currentStep, expected) => {
    vi.mocked(api.checkImageTaskStatusApi).mockResolvedValue({ data: { status: 2, ...map.creationResult } })
    vi.mocked(api.getWorldviewDetail).mockResolvedValue({
      code: 200,
      data: { id: 7, ...text.creationResult },
    })
    const plan = reactive({ ...newPlan(), currentStep, draftWorldId: 7 })
    if (kind === 'map') plan.mapTask = { id: 1, style: 2, until: Date.now() + 60_000 }
    else createPaidRequest({ kind: 'world_text', subject: 7, isWanted: () => true }).markSent()

    const scope = effectScope()
    const { resume } = scope.run(() =>
      (kind === 'map' ? useWorldMap : useWorldText)(plan, {
        eraComplete: () => true,
        moderateTexts: async () => true,
        generation: useGeneration(),
        clickLock: useClickLock(),
        showMessage: vi.fn(),
        storePlan: vi.fn(),
      }),
    )!
    await resume()
    scope.stop()
    expect(plan).toMatchObject(expected)
  },
)
