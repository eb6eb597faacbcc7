import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { choosePictures, type LocalPicture, type PickedPictures } from '@/platform/pictures'
import { useDraft } from './useDraft'
import { useImageUpload } from './useImageUpload'

vi.mock('@/platform/pictures', () => ({ choosePictures: vi.fn() }))
vi.mock('@/api', () => ({
  api: { uploadChatImage: async ({ name }: LocalPicture) => ({ code: 200, data: { url: name } }) },
}))

const picked = (name: string): PickedPictures => ({
  status: 'picked',
  pictures: [{ name, type: 'image/jpeg', size: 9, blob: new Blob(), width: 4, height: 3 }],
})

it('a message waits for the newest photo, but not for an earlier one that this photo has replaced', async () => {
  const draft = useDraft()
  const { isUploading, pickChatImage } = effectScope().run(() => useImageUpload(draft))!
  const finishLoading: ((picked: PickedPictures) => void)[] = []
  vi.mocked(choosePictures).mockImplementation((options) => {
    options!.onOpen!()
    return new Promise((resolve) => finishLoading.push(resolve))
  })
  for (const albumCount of [1, 2, 3]) {
    void pickChatImage('album')
    await vi.waitFor(() => expect(finishLoading).toHaveLength(albumCount))
  }
  finishLoading[1]!(picked('second'))
  await vi.waitFor(() => expect(draft.image.value?.url).toBe('second'))
  expect(isUploading.value).toBe(true)
  finishLoading[2]!(picked('third'))
  await vi.waitFor(() => expect(draft.image.value?.url).toBe('third'))
  expect(isUploading.value).toBe(false)
})
