import { beforeEach, expect, test, vi } from 'vitest'
import { openAppSettings } from '@/platform/access'
import { showModal } from '@/platform/dialogs'
import { saveOpenableFile, openDocument } from '@/platform/files'
import { download } from '@/platform/http'
import { savePicture } from '@/platform/pictures'
import { copyText } from '@/platform/system'
import { downloadStoryCover } from './cover/download-cover'
import { exportStoryTxt } from './export-story'

vi.mock('@/platform/access', async (original) => ({
  ...(await original<object>()),
  openAppSettings: vi.fn(),
}))
vi.mock('@/platform/dialogs', async (original) => ({ ...(await original<object>()), showModal: vi.fn() }))
vi.mock('@/platform/files')
vi.mock('@/platform/http')
vi.mock('@/platform/pictures')
vi.mock('@/platform/system')

const none = () => Promise.reject(new Error('none'))
const asked = () => vi.mocked(showModal).mock.calls.map(([{ content }]) => content)

beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(showModal).mockResolvedValue({ confirm: true, cancel: false })
  vi.mocked(download).mockResolvedValue({ blob: new Blob() } as never)
})

test.each([
  [
    'if a cover cannot be saved because the app has no access to the photos, the user can open the phone settings',
    'Access to photos not allowed by user',
    1,
  ],
  [
    'if a cover cannot be saved although the app has access to the photos, the phone settings are not opened',
    'Unable to save image to album',
    0,
  ],
])('%s', async (_, message, visits) => {
  vi.mocked(savePicture).mockRejectedValue(new Error(message))
  await downloadStoryCover({ id: 3, title: '借火', cover_image: '/uploads/cover.png' })
  expect(openAppSettings).toHaveBeenCalledTimes(visits)
})

test.each([
  [
    'the user learns that the file was saved if no app can open it',
    async () => none,
    none,
    '文件已保存到应用目录',
    0,
  ],
  ['it opens in another app if it cannot be saved on the phone', none, async () => {}, undefined, 0],
  [
    'the user can copy the text if the file can neither be saved nor opened',
    none,
    none,
    '内容已生成，是否复制到剪贴板？',
    1,
  ],
])('when a story is exported, %s', async (_, keep, open, question, copies) => {
  vi.mocked(saveOpenableFile).mockImplementation(keep)
  vi.mocked(openDocument).mockImplementation(open)
  vi.mocked(copyText).mockResolvedValue()
  await exportStoryTxt('借火', '火')
  expect(asked()).toEqual(question ? [question] : [])
  expect(copyText).toHaveBeenCalledTimes(copies)
})
