import { nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { completed, keepUnsaved } from './useUnsaved'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('who types without a pause loses no more than a few seconds', async () => {
  const text = ref('')
  keepUnsaved('draft', '1', () => text.value || null).start()
  for (let second = 0; second < 60; second += 0.5) {
    text.value += '字'
    await nextTick()
    await vi.advanceTimersByTimeAsync(500)
  }
  const kept = keepUnsaved<string>('draft', '1', () => null).read()
  expect(kept?.length).toBeGreaterThan(105)
})

function open() {
  const text = ref('')
  const unsaved = keepUnsaved<string>('draft', '2', () => text.value || null)
  unsaved.start()
  const type = (typed: string) => {
    text.value = typed
    unsaved.keep()
  }
  return { type, ...unsaved }
}
type Opened = ReturnType<typeof open>

test.each([
  ['a save', ({ type }: Opened) => type('')],
  ['a save that ends when its page has closed', ({ stop }: Opened) => stop()],
])('%s leaves what another page or window has kept', (_, save) => {
  const [first, second] = [open(), open()]
  first.type('早')
  second.type('晚')
  save(first)
  expect(second.read()).toBe('晚')
  save(second)
  expect(second.read()).toBeNull()
})

test('what a full device has kept without its photo goes with a save, too', () => {
  const put = localStorage.setItem.bind(localStorage)
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation((key, text) => {
    if (text.includes('photo')) throw new Error('full')
    put(key, text)
  })
  const covers = { mine: { isOwn: true, url: 'photo' }, drawn: { url: 'landscape' } }
  const unsaved = keepUnsaved('cover', '1', () => ({ covers }))
  unsaved.start()
  unsaved.keep()
  const kept = () => keepUnsaved('cover', '1', () => null).read()
  expect(kept()).toEqual({ covers: { drawn: covers.drawn } })
  unsaved.stop()
  expect(kept()).toBeNull()
})

test('what an earlier version has kept stays as it is, with the fields that came later', () => {
  const empty = {
    step: 0,
    words: 300,
    texts: { name: '', motto: '', look: { hair: 'black' } },
    cast: [1],
    pose: {},
  }
  const kept = { step: 2, texts: { name: null, look: { hat: 'red' } }, cast: [], pose: null }
  expect(completed<object>(empty, kept)).toEqual({
    step: 2,
    words: 300,
    texts: { name: null, motto: '', look: { hair: 'black', hat: 'red' } },
    cast: [],
    pose: null,
  })
})
