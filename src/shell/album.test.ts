import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { textToast } from '@/platform/dialogs'
import { download, HttpFailure, type DownloadRequest } from '@/platform/http'
import { savePicture } from '@/platform/pictures'
import { downloadImageToAlbum, saveLocalImageToAlbum } from './album'
import { showAlert } from './dialogs'

vi.mock('@/platform/http', async (original) => ({ ...(await original<object>()), download: vi.fn() }))
vi.mock('@/platform/pictures', () => ({ savePicture: vi.fn() }))
vi.mock('./dialogs', () => ({ showAlert: vi.fn(async () => true) }))

const picture = { name: '立绘.png', type: 'image/png', size: 9, url: '', blob: new Blob(['picture']) }
const never = () => new Promise<never>(() => {})
const hangs = ({ timeout = 60_000 }: DownloadRequest) =>
  new Promise<never>((_, reject) => timeout && setTimeout(reject, timeout, new HttpFailure('timeout')))
const alertTexts = () => vi.mocked(showAlert).mock.calls.map(([text]) => text)

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  vi.mocked(download).mockResolvedValue(picture)
  vi.mocked(savePicture).mockResolvedValue()
})
afterEach(() => void vi.useRealTimers())

it.each<[string, typeof download, () => Promise<void>, number, string]>([
  ['once it is saved', async () => picture, async () => {}, 0, '已保存到相册'],
  [
    'if the service no longer has the picture',
    () => Promise.reject(new HttpFailure(404)),
    never,
    0,
    '下载失败（404），可长按图片保存',
  ],
  [
    'if the connection breaks off while the picture is downloaded',
    () => Promise.reject(new HttpFailure('Network error')),
    never,
    0,
    '下载失败：网络异常，可长按图片保存',
  ],
  [
    'if the downloaded picture is empty',
    async () => ({ ...picture, size: 0 }),
    never,
    0,
    '下载失败（无响应），可长按图片保存',
  ],
  ['if the download takes more than a minute', hangs, never, 60_000, '下载超时，可长按图片保存'],
  [
    'if the album does not respond',
    async () => picture,
    never,
    20_000,
    '保存超时：请在系统设置里允许「存储/相册」权限后重试（也可长按图片保存）',
  ],
  [
    'if the album refuses the picture',
    async () => picture,
    () => Promise.reject(new Error('存储空间不足')),
    0,
    '保存失败（存储空间不足），可长按图片保存',
  ],
])(
  'a user who saves a picture to the album of the phone sees one alert %s',
  async (_, fetched, saved, time, text) => {
    vi.mocked(download).mockImplementation(fetched)
    vi.mocked(savePicture).mockImplementation(saved)
    const run = downloadImageToAlbum('/uploads/a.png')
    await vi.advanceTimersByTimeAsync(Math.max(time - 1, 0))
    if (time) expect(alertTexts()).toEqual([])
    await vi.advanceTimersByTimeAsync(1)
    await run
    await vi.advanceTimersByTimeAsync(60_000)
    expect(alertTexts()).toEqual([text])
  },
)

it.each([
  [5000, 50],
  [0, 0],
])(
  'if the service gives the size of a picture as %i bytes, the progress after 2500 bytes is shown as %i percent',
  async (total, share) => {
    vi.mocked(download).mockImplementation(async ({ onProgress }) => {
      onProgress!(2500, total)
      throw new HttpFailure('Network error')
    })
    await downloadImageToAlbum('/uploads/a.png')
    expect(textToast.value?.text).toBe(`下载中 ${share}%`)
  },
)

it('a second picture cannot be saved while the first one is being saved', async () => {
  const run = downloadImageToAlbum('/uploads/a.png')
  expect(await saveLocalImageToAlbum(picture)).toBe(false)
  void downloadImageToAlbum('/uploads/b.png')
  await run
  expect(download).toHaveBeenCalledTimes(1)
  expect(savePicture).toHaveBeenCalledTimes(1)
  expect(await saveLocalImageToAlbum(picture)).toBe(true)
})

it('the address of a picture that is already partly encoded is not encoded twice', async () => {
  await downloadImageToAlbum('/uploads/立绘 100%/%E5%9B%BE.png?w=1')
  expect(vi.mocked(download).mock.calls[0]![0].url).toMatch(
    /\/uploads\/%E7%AB%8B%E7%BB%98%20100%25\/%E5%9B%BE\.png\?w=1$/,
  )
})
