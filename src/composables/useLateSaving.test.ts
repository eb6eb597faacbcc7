import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useLateSaving } from './useLateSaving'

const hide = vi.hoisted(() => ({ page: () => {} }))
vi.mock('@/platform/page-hooks', () => ({ onHide: (callback: () => void) => (hide.page = callback) }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Each change is `<target>:<value>`; `answers` are those to the first requests, the others are taken at once. */
function open(...answers: (() => Promise<void>)[]) {
  const sent: string[] = []
  const scope = effectScope()
  const late = scope.run(() =>
    useLateSaving(300, async (change: string) => {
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

test('many changes in a row are one request a target, after the last of them', async () => {
  const { type, sent, unsaved } = open()
  type('a:1', 'b:1')
  await vi.advanceTimersByTimeAsync(299)
  type('a:2')
  await vi.advanceTimersByTimeAsync(299)
  expect(sent).toEqual([])
  await pause()
  expect(sent).toEqual(['a:2', 'b:1'])
  expect(unsaved.size).toBe(0)
})

test('what could not be saved goes with the next change, unless a newer one has replaced it', async () => {
  const { type, sent, unsaved } = open(lose, lose)
  type('a:1', 'b:1')
  await pause()
  expect([...unsaved.values()]).toEqual(['a:1', 'b:1'])
  type('b:2')
  await pause()
  expect(sent.slice(2)).toEqual(['a:1', 'b:2'])
  expect(unsaved.size).toBe(0)
})

test('a change made while an older one is on its way waits for its answer and survives it', async () => {
  let answer = () => {}
  const { type, sent, unsaved, saveNow } = open(() => new Promise((resolve) => (answer = resolve)))
  type('a:1')
  await pause()
  type('a:2', 'b:1')
  const saved = saveNow()
  await pause()
  expect(sent).toEqual(['a:1', 'b:1'])
  answer()
  await saved
  expect(sent).toEqual(['a:1', 'b:1', 'a:2'])
  expect(unsaved.size).toBe(0)
})

test.each([
  ['hidden', () => hide.page()],
  ['left', (scope: { stop: () => void }) => scope.stop()],
])('nothing waits for the pause once the page is %s', async (_, end) => {
  const { type, sent, scope } = open(lose)
  type('a:1')
  end(scope)
  expect(sent).toEqual(['a:1'])
  await pause()
  expect(sent).toHaveLength(1)
})
