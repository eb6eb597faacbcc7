import { expect, it, vi } from 'vitest'
import { choosePictures, type PickedPictures } from '@/platform/pictures'
import { usePhotoChoice } from './usePhotoChoice'

vi.mock('@/platform/pictures', () => ({ choosePictures: vi.fn() }))

const photo = (name: string) => ({ name, type: 'image/jpeg', size: 9, blob: new Blob(), width: 4, height: 3 })
const picked = (name: string): PickedPictures => ({ status: 'picked', pictures: [photo(name)] })

it.each<[string, PickedPictures, string | undefined]>([
  ['still arrives if the user closes the album without another photo', { status: 'cancelled' }, 'first'],
  ['is dropped if the user picks another one', picked('second'), undefined],
])('a photo that loads while the album is opened again %s', async (_, secondResult, arrivingPhoto) => {
  const { choosePhoto, isPhotoNoteShown } = usePhotoChoice()
  let finishLoading: (picked: PickedPictures) => void = () => {}
  vi.mocked(choosePictures).mockReturnValueOnce(new Promise((resolve) => (finishLoading = resolve)))
  const first = choosePhoto()
  await vi.waitFor(() => expect(choosePictures).toHaveBeenCalledOnce())
  vi.mocked(choosePictures).mockResolvedValueOnce(secondResult)
  expect(await choosePhoto()).toMatchObject(secondResult)
  expect(isPhotoNoteShown.value).toBe(false)
  finishLoading(picked('first'))
  const arrived = await first
  expect(arrived?.status === 'picked' ? arrived.pictures[0]!.name : undefined).toBe(arrivingPhoto)
  vi.mocked(choosePictures).mockReset()
})
