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
  ['if it was never accepted before', required, {}, textHash],
  ['if only the agreement for characters was accepted before', required, { character: textHash }, textHash],
  ['again if its text has changed since it was accepted', required, { world: '96355' }, textHash],
  ['even if its text cannot be loaded', undefined, { world: '0' }, '0'],
])(
  'before sharing a world, the user has to tick the box of the agreement %s',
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

test('if the agreement for sharing a world needs no tick, it is shown every time, and the user can accept it at once', async () => {
  const modal = await open({ ...required, is_required: 0 }, { world: textHash })
  await flushPromises()
  expect(modal.emitted('agreed')).toBeUndefined()
  expect(modal.findAll('button').at(-1)!.element.disabled).toBe(false)
})

test('an agreement for sharing a world that was accepted with a tick is not shown again, and cancelling while the agreement loads does not accept it', async () => {
  const modal = await open(required, { world: textHash })
  await flushPromises()
  expect(modal.emitted('agreed')).toHaveLength(1)

  const closed = await open(required)
  await closed.findAll('button').at(-2)!.trigger('click')
  await flushPromises()
  expect(closed.emitted()).toMatchObject({ cancelled: [[]] })
  expect(closed.emitted('agreed')).toBeUndefined()
})
