import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { showActionSheet } from '@/platform/dialogs'
import { choosePictures, type PickedPictures } from '@/platform/pictures'
import PhotoPicker from './photo-picker.vue'

vi.mock('@/platform/runtime', () => ({ platform: 'android', hasPhonePlugins: false }))
vi.mock('@/platform/page-hooks', () => ({ usePage: () => ({ isPageVisible: ref(true) }) }))
vi.mock('@/platform/dialogs', () => ({ showActionSheet: vi.fn() }))
vi.mock('@/platform/pictures', () => ({ choosePictures: vi.fn() }))

const photo = (name: string, type = 'image/jpeg') => ({
  ...{ name, type, size: 1000, blob: new Blob() },
  ...{ width: 4, height: 3 },
})
const held = { ...photo('held'), url: 'held' }
const [picked, gif] = [photo('picked'), photo('gif', 'image/gif')]
const added = { ...picked, url: expect.stringMatching(/^blob:/) }
const unreadable = { ...photo('unreadable'), size: 0 }
beforeEach(() => {
  vi.resetAllMocks()
  // The simulated browser of these tests has no such function.
  Element.prototype.scrollIntoView = vi.fn()
})

it.each([
  [
    'if the user has not allowed the app to use the camera, the form says that it needs this permission',
    'camera',
    { status: 'refused' },
    '需要相册或相机权限才能上传图片',
    [held],
  ],
  [
    'if the photo album of the phone cannot be opened, the form says so',
    'album',
    new Error(),
    '暂时无法打开相机或相册',
    [held],
  ],
  [
    'if the user closes the photo album without choosing a photo, no error message appears',
    'album',
    { status: 'cancelled' },
    '',
    [held],
  ],
  [
    'if the user chooses a JPG and a GIF, only the JPG is added, and the form says which formats are allowed',
    'album',
    { status: 'picked', pictures: [picked, gif] },
    '请选择 JPG、PNG 或 WebP 图片。',
    [held, added],
  ],
  [
    'if the chosen photo cannot be read, the form asks the user to choose again',
    'album',
    { status: 'picked', pictures: [unreadable] },
    '图片无法读取，请重新选择',
    [held],
  ],
  [
    'if one of two chosen photos cannot be read, the other one is added, and the form asks the user to choose again',
    'album',
    { status: 'picked', pictures: [unreadable, picked] },
    '图片无法读取，请重新选择',
    [held, added],
  ],
] as const)('%s', async (_, source, outcome, message, expectedPhotos) => {
  vi.mocked(showActionSheet).mockResolvedValue(['camera', 'album'].indexOf(source))
  vi.mocked(choosePictures).mockImplementation(async () => {
    if (outcome instanceof Error) throw outcome
    return outcome as Awaited<ReturnType<typeof choosePictures>>
  })
  const photos = ref([held])
  const picker = mount(PhotoPicker, {
    props: { draft: { photos, isAddingPhotos: ref(false) }, disabled: false },
  })
  const add = picker.get('button[aria-label=添加图片]')
  void add.trigger('click')
  await add.trigger('click')
  await vi.waitFor(() => expect(choosePictures).toHaveBeenCalledOnce())
  expect(showActionSheet).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(picker.find('[role=note]').exists()).toBe(false))
  expect(choosePictures).toHaveBeenCalledWith(expect.objectContaining({ source, count: 8 }))
  expect(picker.findAll('[role=status]').map((line) => line.text())).toEqual(message ? [message] : [])
  expect(photos.value).toEqual(expectedPhotos)
})

it('photos that load only after the composer was closed are kept in the draft', async () => {
  const photos = ref([held])
  const picker = mount(PhotoPicker, {
    props: { draft: { photos, isAddingPhotos: ref(false) }, disabled: false },
  })
  vi.mocked(showActionSheet).mockResolvedValue(1)
  vi.mocked(choosePictures).mockImplementation(async () => {
    picker.unmount()
    return { status: 'picked', pictures: [picked] }
  })
  await picker.get('button[aria-label=添加图片]').trigger('click')
  await vi.waitFor(() => expect(photos.value).toEqual([held, added]))
})

it('while a photo is loading, the album cannot be opened again, even if the user closes and reopens the composer', async () => {
  const draft = { photos: ref([held]), isAddingPhotos: ref(false) }
  vi.mocked(showActionSheet).mockResolvedValue(1)
  let finishLoading: (picked: PickedPictures) => void = () => {}
  vi.mocked(choosePictures).mockImplementation((options) => {
    options!.onOpen!()
    return new Promise((resolve) => (finishLoading = resolve))
  })
  const openComposer = () => mount(PhotoPicker, { props: { draft, disabled: false } })
  const picker = openComposer()
  await picker.get('button[aria-label=添加图片]').trigger('click')
  await vi.waitFor(() => expect(choosePictures).toHaveBeenCalledOnce())
  picker.unmount()
  await openComposer().get('button[aria-label=添加图片]').trigger('click')
  expect(showActionSheet).toHaveBeenCalledOnce()
  finishLoading({ status: 'picked', pictures: [picked] })
  await vi.waitFor(() => expect(draft.photos.value).toEqual([held, added]))
  expect(draft.isAddingPhotos.value).toBe(false)
})
