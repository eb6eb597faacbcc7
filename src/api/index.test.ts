import { beforeEach, expect, test, vi } from 'vitest'
import { request, upload } from '@/platform/http'
import { setStorage } from '@/platform/storage'
import { api, API_BASE } from './index'

vi.mock('@/platform/http', () => ({ request: vi.fn(), upload: vi.fn() }))

const network = vi.mocked(request)
beforeEach(() => {
  localStorage.clear()
  network.mockReset().mockResolvedValue({ status: 200, headers: {}, data: { code: 200 } })
})
const lastRequest = () => {
  const { url, ...rest } = network.mock.lastCall![0]
  return { ...rest, address: url.slice(API_BASE.length) }
}

test('ids and search texts are encoded in the URL, so that an id such as "1&action=delete" cannot change the request', async () => {
  await api.getNovel('1&action=delete')
  expect(lastRequest()).toMatchObject({
    method: 'GET',
    address: '/novel.php?action=detail&id=1%26action%3Ddelete',
  })
  await api.deleteNovel(12)
  expect(lastRequest()).toMatchObject({ method: 'DELETE', address: '/novel.php?action=delete&id=12' })
  await api.searchArticles('狗 & 猫')
  expect(lastRequest().address).toBe(
    '/articles.php?action=search&keyword=%E7%8B%97%20%26%20%E7%8C%AB&page=1&pageSize=10',
  )
})

test('characters are saved even if the network fails twice', async () => {
  vi.useFakeTimers()
  network.mockRejectedValueOnce(new Error('request:fail timeout')).mockRejectedValueOnce(new Error('fail'))
  const saved = api.saveCharacters({ novel_id: 1, characters: [] })
  await vi.advanceTimersByTimeAsync(4000)
  expect(await saved).toEqual({ code: 200 })
  vi.useRealTimers()
})

test('the list of all posts in the writing community is loaded with the login of the user, and the list of a single section without it', async () => {
  setStorage('token', 'one')
  await api.writingFeed('all')
  expect(lastRequest().headers).toMatchObject({ Authorization: 'Bearer one' })
  await api.writingFeed('help', '', 'c/1')
  expect(lastRequest().headers).not.toHaveProperty('Authorization')
  expect(lastRequest().address).toBe('/writing_community.php?action=list&kind=help&q=&ranked=0&before=c%2F1')
})

const cover = { blob: new Blob(['x'], { type: 'image/png' }), name: '封面.png' }

test('a cover is uploaded as a file, and if the service refuses it, its reply is returned', async () => {
  vi.mocked(upload).mockResolvedValueOnce({ status: 413, headers: {}, data: { code: 413, msg: '图片太大' } })
  expect(await api.uploadCover(cover)).toEqual({ code: 413, msg: '图片太大' })
  const file = vi.mocked(upload).mock.lastCall![0].data.get('cover') as File
  expect(file.name).toBe('封面.png')
})

test.each([
  [
    'the reply to the upload of a cover is an error page, the error says that the reply cannot be read',
    async () => ({ status: 200, headers: {}, data: '<html>' }),
    '解析响应失败',
  ],
  [
    'a cover cannot be uploaded because of the network, the error says so',
    async () => Promise.reject(new Error('request:fail Network error')),
    '您的网络遇到问题，请刷新后重试！',
  ],
  [
    'a cover cannot be uploaded for an unknown reason, the error only says that the upload has failed',
    async () => Promise.reject(new Error()),
    '上传失败',
  ],
])('if %s', async (_, outcome, text) => {
  vi.mocked(upload).mockImplementationOnce(outcome)
  await expect(api.uploadCover(cover)).rejects.toThrow(text)
})
