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
  ['a page that has just loaded its data uses the stored copy the next time', 0, {}, 'old'],
  [
    'a page uses the stored copy of its data as long as this is less than five minutes old',
    CACHE_TTL.MEDIUM - 1,
    {},
    'old',
  ],
  ['a page loads its data again if the stored copy is five minutes old', CACHE_TTL.MEDIUM, {}, 'new'],
  ['a page loads its data again if the stored copy has a time in the future', -1, {}, 'new'],
  [
    'a page can choose to use the stored copy of its data for longer than five minutes',
    CACHE_TTL.MEDIUM,
    { ttl: CACHE_TTL.LONG },
    'old',
  ],
  [
    'a page that asks for a reload gets new data, even if it has just loaded the old data',
    0,
    { forceRefresh: true },
    'new',
  ],
])('%s', async (_, age, options, expected) => {
  vi.setSystemTime(Date.now() + age)
  const onSuccess = vi.fn()
  expect(await cache.load('list', fetchData, { ...options, onSuccess })).toBe(expected)
  expect(onSuccess).toHaveBeenCalledWith(expected)
  expect(cache.get('list')).toBe(expected)
})

it('if a reload fails, the page gets the old data, or an error if there is none', async () => {
  vi.advanceTimersByTime(CACHE_TTL.LONG)
  const failure = new Error('down')
  const onError = vi.fn()
  fetchData.mockRejectedValue(failure)
  expect(await cache.load('list', fetchData, { onError })).toBe('old')
  expect(onError).toHaveBeenLastCalledWith(failure, 'old')
  await expect(cache.load('other', fetchData, { onError })).rejects.toBe(failure)
  expect(onError).toHaveBeenLastCalledWith(failure, null)
})

it('cached data is kept if a reload returns nothing', async () => {
  fetchData.mockResolvedValue(null)
  expect(await cache.load('list', fetchData, { forceRefresh: true })).toBe(null)
  expect(cache.get('list')).toBe('old')
})

it('writing to a full storage or reading an invalid cache entry causes no error', () => {
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  expect(cache.set('list', 'x')).toBe(false)
  full.mockRestore()
  setStorage('novels_odd', { data: 1, timestamp: 0 })
  expect(cache.isValid('odd')).toBe(false)
})

it('clearing the cache of a page leaves all other stored data alone', () => {
  setStorage('novels_tabs', 1)
  setStorage('token', 't')
  cache.clear()
  expect(storageKeys()).toEqual(['token'])
  expect(getStorage('token')).toBe('t')
  expect(() => new PageCache('')).toThrow()
})
