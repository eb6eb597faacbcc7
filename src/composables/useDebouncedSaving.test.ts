import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useDebouncedSaving } from './useDebouncedSaving'

const hide = vi.hoisted(() => ({ page: () => {} }))
vi.mock('@/platform/page-hooks', () => ({ onHide: (callback: () => void) => (hide.page = callback) }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Each change is the id of an item and its new value, such as `a:1`. `answers` are the replies to the first requests.
 * All others succeed at once.
 */
function open(...answers: (() => Promise<void>)[]) {
  const sent: string[] = []
  const scope = effectScope()
  const late = scope.run(() =>
    useDebouncedSaving(300, async (change: string) => {
      sent.push(change)
      await answers.shift()?.()
    }),
  )!
  const type = (...changes: string[]) =>
    changes.forEach((change) => late.saveLater(change.split(':')[0], change))
  return { ...late, type, sent, scope }
}
const lose = () => Promise.reject(new Error('lost'))
const pause = () => vi.advanceTimersByTimeAsync(300)

test('quick changes are saved after a pause, with one request for each changed item', async () => {
  const { type, sent, unsavedChanges } = open()
  type('a:1', 'b:1')
  await vi.advanceTimersByTimeAsync(299)
  type('a:2')
  await vi.advanceTimersByTimeAsync(299)
  expect(sent).toEqual([])
  await pause()
  expect(sent).toEqual(['a:2', 'b:1'])
  expect(unsavedChanges.size).toBe(0)
})

test('a change that could not be saved is sent again with the next one, unless the same item was changed again', async () => {
  const { type, sent, unsavedChanges } = open(lose, lose)
  type('a:1', 'b:1')
  await pause()
  expect([...unsavedChanges.values()]).toEqual(['a:1', 'b:1'])
  type('b:2')
  await pause()
  expect(sent.slice(2)).toEqual(['a:1', 'b:2'])
  expect(unsavedChanges.size).toBe(0)
})

test('a change is saved only after the running request for the same item has ended', async () => {
  let answer = () => {}
  const { type, sent, unsavedChanges, saveNow } = open(() => new Promise((resolve) => (answer = resolve)))
  type('a:1')
  await pause()
  type('a:2', 'b:1')
  const saved = saveNow()
  await pause()
  expect(sent).toEqual(['a:1', 'b:1'])
  answer()
  await saved
  expect(sent).toEqual(['a:1', 'b:1', 'a:2'])
  expect(unsavedChanges.size).toBe(0)
})

test.each([
  ['hidden', () => hide.page()],
  ['left', (scope: { stop: () => void }) => scope.stop()],
])('unsaved changes are saved at once when the page is %s', async (_, end) => {
  const { type, sent, scope } = open(lose)
  type('a:1')
  end(scope)
  expect(sent).toEqual(['a:1'])
  await pause()
  expect(sent).toHaveLength(1)
})
