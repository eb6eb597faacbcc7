import { effectScope, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fillMissingFields, createUnsavedBackup } from './useUnsavedBackup'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a text that is typed without a pause is stored every few seconds', async () => {
  const text = ref('')
  createUnsavedBackup('draft', '1', () => text.value || null).start()
  for (let second = 0; second < 60; second += 0.5) {
    text.value += '字'
    await nextTick()
    await vi.advanceTimersByTimeAsync(500)
  }
  const kept = createUnsavedBackup<string>('draft', '1', () => null).read()
  expect(kept?.length).toBeGreaterThan(105)
})

test('once a page is closed, the backup of its unsaved text no longer changes', async () => {
  const text = ref('')
  const page = effectScope()
  page.run(() => createUnsavedBackup('draft', '3', () => text.value || null).start())
  text.value = '写'
  await nextTick()
  page.stop()
  text.value = '写好的正文'
  await vi.advanceTimersByTimeAsync(6000)
  expect(createUnsavedBackup('draft', '3', () => null).read()).toBe('写')
})

function open() {
  const text = ref('')
  const unsaved = createUnsavedBackup<string>('draft', '2', () => text.value || null)
  unsaved.start()
  const type = (typed: string) => {
    text.value = typed
    unsaved.store()
  }
  return { type, ...unsaved }
}
type Opened = ReturnType<typeof open>

test.each([
  ['saving a text', ({ type }: Opened) => type('')],
  ['saving a text after its page has closed', ({ discard: stop }: Opened) => stop()],
])('%s does not delete the unsaved text of another page or window', (_, save) => {
  const [first, second] = [open(), open()]
  first.type('早')
  second.type('晚')
  save(first)
  expect(second.read()).toBe('晚')
  save(second)
  expect(second.read()).toBeNull()
})

test('if the device is full, unsaved work is backed up without its photo, and this backup is deleted once the work is saved', () => {
  const put = localStorage.setItem.bind(localStorage)
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation((key, text) => {
    if (text.includes('photo')) throw new Error('full')
    put(key, text)
  })
  const covers = { mine: { isOwn: true, url: 'photo' }, drawn: { url: 'landscape' } }
  const unsaved = createUnsavedBackup('cover', '1', () => ({ covers }))
  unsaved.start()
  unsaved.store()
  const kept = () => createUnsavedBackup('cover', '1', () => null).read()
  expect(kept()).toEqual({ covers: { drawn: covers.drawn } })
  unsaved.discard()
  expect(kept()).toBeNull()
})

test('unsaved work that was backed up by an earlier version of the app gets the fields that it lacks', () => {
  const empty = {
    step: 0,
    words: 300,
    texts: { name: '', motto: '', look: { hair: 'black' } },
    cast: [1],
    pose: {},
  }
  const kept = { step: 2, texts: { name: null, look: { hat: 'red' } }, cast: [], pose: null }
  expect(fillMissingFields<object>(empty, kept)).toEqual({
    step: 2,
    words: 300,
    texts: { name: null, motto: '', look: { hair: 'black', hat: 'red' } },
    cast: [],
    pose: null,
  })
})
