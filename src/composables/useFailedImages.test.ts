import { effectScope, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { useFailedImages } from './useFailedImages'

vi.mock('@/platform/page-hooks', () => ({ usePage: () => ({ isPageVisible: ref(true) }) }))

test('a picture whose request fails only after the phone is online again is loaded once more', async () => {
  vi.useFakeTimers()
  const loadedImages: { src: string; onload: () => void }[] = []
  vi.stubGlobal('Image', function (this: (typeof loadedImages)[number]) {
    loadedImages.push(this)
  })
  const failedImages = effectScope().run(useFailedImages)!
  dispatchEvent(new Event('online'))
  failedImages.add('/lamp.jpg')
  await nextTick()
  await vi.advanceTimersByTimeAsync(5000)
  expect(loadedImages).toMatchObject([{ src: '/lamp.jpg' }])
  loadedImages[0]!.onload()
  expect(failedImages.size).toBe(0)
})
