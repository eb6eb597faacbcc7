import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { saveInOrder } from './save-in-order'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('a save waits for the previous save of the same text, but no longer than half a minute', async () => {
  const hangingSave = () => new Promise(() => {})
  const newerSave = vi.fn(async () => 'saved')
  void saveInOrder('chapter:1', hangingSave)
  const reply = saveInOrder('chapter:1', newerSave)
  await vi.advanceTimersByTimeAsync(29_000)
  expect(newerSave).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(await reply).toBe('saved')
})
