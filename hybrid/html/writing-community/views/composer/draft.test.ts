import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import type { AppBridge } from '@/platform/app-bridge'
import { createLocalFile, type LocalFile } from '@/platform/local-file'

vi.mock('@/platform/page-hooks', () => ({ onHide() {} }))

const keptPhotos = new Map<string, readonly LocalFile[]>()
const bridge: Partial<AppBridge> = {
  keepPhotos(key, photos) {
    keptPhotos.set(key, [...photos])
    return keptPhotos.get(key)!
  },
  findKeptPhotos: (key) => keptPhotos.get(key),
}
/** Opens a draft as the community does when the user has just opened it: nothing of the last visit is in memory. */
async function openDraftInNewWindow(kind = 'discussion') {
  vi.resetModules()
  Object.assign((await import('@/platform/app-bridge')).appBridge, bridge)
  const { useDraft } = await import('./draft')
  return effectScope().run(() => useDraft(kind))!
}
const photo = (name: string) => ({ ...createLocalFile(new Blob(), name), url: name })

it('a photo that loads only after the user has reopened the community and published the post does not appear in the next post', async () => {
  const closed = await openDraftInNewWindow()
  closed.photos.value = [photo('first')]
  const reopened = await openDraftInNewWindow()
  expect(reopened.photos.value).toMatchObject([{ name: 'first' }])
  reopened.photos.value = [...reopened.photos.value, photo('second')]
  expect((await openDraftInNewWindow()).photos.value).toHaveLength(2)
  reopened.finish()
  closed.photos.value = [...closed.photos.value, photo('late')]
  expect((await openDraftInNewWindow()).photos.value).toEqual([])
})

it('a photo that loads only after the user has reopened the community does not replace those that the user then picks', async () => {
  const closed = await openDraftInNewWindow('help')
  const reopened = await openDraftInNewWindow('help')
  closed.photos.value = [photo('late')]
  reopened.photos.value = [photo('new')]
  expect((await openDraftInNewWindow('help')).photos.value).toMatchObject([{ name: 'new' }])
})
