import { expect, it, vi } from 'vitest'
import { showToast } from '@/platform/dialogs'
import { choosePictures, type PickedPictures } from '@/platform/pictures'
import { usePicturePicker } from './usePicturePicker'

vi.mock('@/platform/dialogs', () => ({ showToast: vi.fn() }))
vi.mock('@/platform/pictures', () => ({ choosePictures: vi.fn() }))

it('opening the album again while an iPhone loads the first photo shows no error, but closing it without a photo does', async () => {
  const { pickPicture } = usePicturePicker()
  const closeAlbum: (() => void)[] = []
  vi.mocked(choosePictures).mockImplementation(() => {
    // An iPhone forgets the first photo when the album opens again.
    closeAlbum.at(-1)?.()
    return new Promise<PickedPictures>((resolve) => closeAlbum.push(() => resolve({ status: 'cancelled' })))
  })
  const first = pickPicture()
  await vi.waitFor(() => expect(closeAlbum).toHaveLength(1))
  const second = pickPicture()
  expect(await first).toBe(null)
  expect(showToast).not.toHaveBeenCalled()
  closeAlbum[1]!()
  await second
  expect(showToast).toHaveBeenCalledExactlyOnceWith('选择图片失败')
})
