import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { getStorage, setStorage, storageKeys } from '@/platform/storage'
import { CACHE_TTL, PageCache } from './page-cache'

const cache = new PageCache('novels')
const fetchData = vi.fn<() => Promise<any>>()

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers()
  fetchData.mockReset().mockResolvedValue('new')
  cache.set('list', 'old')
})
afterEach(() => {
  vi.useRealTimers()
})

it.each([
  ['a fresh entry', 0, {}, 'old'],
  ['the last moment of five minutes', CACHE_TTL.MEDIUM - 1, {}, 'old'],
  ['an entry of five minutes', CACHE_TTL.MEDIUM, {}, 'new'],
  ['an entry of a clock that was ahead', -1, {}, 'new'],
  ['a longer life', CACHE_TTL.MEDIUM, { duration: CACHE_TTL.LONG }, 'old'],
  ['a forced reload', 0, { forceRefresh: true }, 'new'],
])('%s', async (_, age, options, expected) => {
  vi.setSystemTime(Date.now() + age)
  const onSuccess = vi.fn()
  expect(await cache.load('list', fetchData, { ...options, onSuccess })).toBe(expected)
  expect(onSuccess).toHaveBeenCalledWith(expected)
  expect(cache.get('list')).toBe(expected)
})

it('shows what it has when the reload fails, and fails only with nothing', async () => {
  vi.advanceTimersByTime(CACHE_TTL.LONG)
  const failure = new Error('down')
  const onError = vi.fn()
  fetchData.mockRejectedValue(failure)
  expect(await cache.load('list', fetchData, { onError })).toBe('old')
  expect(onError).toHaveBeenLastCalledWith(failure, 'old')
  await expect(cache.load('other', fetchData, { onError })).rejects.toBe(failure)
  expect(onError).toHaveBeenLastCalledWith(failure, null)
})

it('keeps an entry when the reload brings nothing', async () => {
  fetchData.mockResolvedValue(null)
  expect(await cache.load('list', fetchData, { forceRefresh: true })).toBe(null)
  expect(cache.get('list')).toBe('old')
})

it('does not fail on a full device or on foreign values', () => {
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  expect(cache.set('list', 'x')).toBe(false)
  full.mockRestore()
  setStorage('novels_odd', { data: 1, timestamp: 0 })
  expect(cache.isValid('odd')).toBe(false)
})

it('clears by the beginning of the name, and never the whole device', () => {
  setStorage('novels_tabs', 1)
  setStorage('token', 't')
  cache.clear()
  expect(storageKeys()).toEqual(['token'])
  expect(getStorage('token')).toBe('t')
  expect(() => new PageCache('')).toThrow()
})
