import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { getStorage, setStorage } from '@/platform/storage'
import Modal from './co-create-agreement-modal.vue'

vi.mock('@/api', () => ({ api: { getCoCreateAgreement: vi.fn() } }))
vi.mock('../sanitized-html.vue', () => ({ default: { template: '<p />' } }))
vi.mock('../sheet-panel.vue', () => ({
  default: { props: ['show'], template: '<div v-if="show"><slot /><slot name="footer" /></div>' },
}))

beforeEach(() => localStorage.clear())

const text = 'abc'
const textHash = '96354'

async function open(reply: object | undefined, stored: Record<string, string> = {}) {
  for (const [kind, hash] of Object.entries(stored)) setStorage(`co_create_agreed_${kind}`, hash)
  const answer = async () => (reply ? { code: 200, data: reply } : Promise.reject(new Error('HTTP 502')))
  vi.mocked(api.getCoCreateAgreement).mockImplementation(answer)
  const modal = mount(Modal)
  modal.vm.open('world')
  return modal
}

const required = { title: '协议', content: text, is_required: 1 }

test.each([
  ['it was never shown before', required, {}, textHash],
  [
    'only the agreement for characters was accepted, not the one for worlds',
    required,
    { character: textHash },
    textHash,
  ],
  ['its text has changed since it was accepted', required, { world: '96355' }, textHash],
  ['its text cannot be loaded', undefined, { world: '0' }, '0'],
])(
  'the user has to tick the box of the agreement on shared works if %s',
  async (_name, reply, stored, hash) => {
    const modal = await open(reply, stored)
    await flushPromises()
    const agree = modal.findAll('button').at(-1)!
    expect(agree.element.disabled).toBe(true)
    await modal.find('input').setValue(true)
    await agree.trigger('click')
    expect(modal.emitted('agreed')).toHaveLength(1)
    expect(getStorage('co_create_agreed_world')).toBe(hash)
  },
)

test('an agreement on shared works that can be accepted without ticking its box is shown again although the user has accepted it before', async () => {
  const modal = await open({ ...required, is_required: 0 }, { world: textHash })
  await flushPromises()
  expect(modal.emitted('agreed')).toBeUndefined()
  expect(modal.findAll('button').at(-1)!.element.disabled).toBe(false)
})

test('an accepted agreement on shared works is not shown again, and cancelling while the agreement loads does not accept it', async () => {
  const modal = await open(required, { world: textHash })
  await flushPromises()
  expect(modal.emitted('agreed')).toHaveLength(1)

  const closed = await open(required)
  await closed.findAll('button').at(-2)!.trigger('click')
  await flushPromises()
  expect(closed.emitted()).toMatchObject({ cancelled: [[]] })
  expect(closed.emitted('agreed')).toBeUndefined()
})
