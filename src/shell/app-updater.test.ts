import { Blob } from 'node:buffer'
import { beforeEach, expect, it, vi } from 'vitest'
import { listenAppEvent } from '@/platform/events'
import { download, request } from '@/platform/http'
import { openInstallerAndExit, unpackUpdate } from '@/platform/app-updates'
import { navigateTo, pageStack } from '@/platform/pages'
import { AppUpdater, type VersionInfo } from './app-updater'

vi.mock('@/platform/http', () => ({ request: vi.fn(), download: vi.fn() }))
vi.mock('@/platform/app-updates', () => ({
  simulatedVersion: () => '',
  openInstallerAndExit: vi.fn(),
  unpackUpdate: vi.fn(),
}))
vi.mock('@/platform/pages', () => ({ navigateTo: vi.fn(), pageStack: [] }))

const wgt: VersionInfo = {
  has_update: true,
  update_type: 'wgt',
  latest_version: '1.3.0',
  wgt_url: 'https://files.test/new.wgt',
  full_url: 'https://files.test/new.apk',
  md5: '900150983CD24FB0D6963F7D28E17F72',
}
const restart = vi.fn()
const failure = vi.fn()
listenAppEvent('update-error', ({ message }) => failure(message))

const reply = (data: unknown) => ({ status: 200, headers: {}, data })

beforeEach(() => {
  vi.clearAllMocks()
  pageStack.length = 0
  vi.mocked(download).mockResolvedValue({ blob: new Blob(['abc']) } as never)
  vi.mocked(unpackUpdate).mockResolvedValue(restart)
  vi.mocked(openInstallerAndExit).mockResolvedValue()
})

it('the update page opens only if there is a newer version, and only once', async () => {
  const answer = vi.mocked(request)
  answer.mockResolvedValueOnce(reply({ code: 200, data: { has_update: false } }))
  answer.mockResolvedValueOnce(reply({ code: 500, message: '维护中', data: wgt }))
  answer.mockRejectedValueOnce(new Error('request:fail timeout'))
  for (const expected of [{ has_update: false }, undefined, undefined])
    expect(await AppUpdater.checkUpdate()).toEqual(expected)
  expect(navigateTo).not.toHaveBeenCalled()

  const release = { ...wgt, update_log: '提升100%\n修复' }
  answer.mockResolvedValue(reply({ code: '200', data: release }))
  await AppUpdater.checkUpdate()
  expect(navigateTo).toHaveBeenCalledWith('pages/update/update-modal')
  pageStack.push({ entry: { path: 'pages/update/update-modal' } } as never)
  await AppUpdater.checkUpdate()
  expect(navigateTo).toHaveBeenCalledOnce()
})

it('a postponed version is not offered again, but the next version is', async () => {
  const offer = async (latest_version: string) => {
    vi.mocked(request).mockResolvedValue(reply({ code: 200, data: { ...wgt, latest_version } }))
    await AppUpdater.checkUpdate()
    return vi.mocked(navigateTo).mock.calls.length
  }
  expect(await offer('1.4.0')).toBe(1)
  AppUpdater.postpone()
  expect(await offer('1.4.0')).toBe(1)
  expect(await offer('1.4.1')).toBe(2)
})

it('an update with the right checksum is installed, and the app restarts', async () => {
  AppUpdater.updateInfo = wgt
  await AppUpdater.doUpdate()
  expect(restart).toHaveBeenCalledOnce()
  expect(failure).not.toHaveBeenCalled()
})

it.each<[string, Partial<VersionInfo>, () => unknown, string]>([
  ['a wrong checksum', { md5: 'f'.repeat(32) }, () => {}, '安装包校验失败，请重新下载'],
  ['a missing checksum', { md5: undefined }, () => {}, '安装包校验失败，请重新下载'],
  [
    'a download address without https',
    { wgt_url: 'http://files.test/new.wgt' },
    () => {},
    '更新失败，请重试',
  ],
  ['a missing download address', { wgt_url: undefined }, () => {}, '更新失败，请重试'],
  [
    'an update file that is missing on the server',
    {},
    () => vi.mocked(download).mockRejectedValue(new Error('request:fail HTTP 404')),
    '更新失败，请重试',
  ],
  [
    'a slow network',
    {},
    () => vi.mocked(download).mockRejectedValue(new Error('request:fail timeout')),
    '网络连接失败，请检查网络后重试',
  ],
  [
    'a phone without free space',
    {},
    () => vi.mocked(unpackUpdate).mockRejectedValue(new Error('no storage left')),
    '存储空间不足，请清理后重试',
  ],
  [
    'a downloaded installer that belongs to another app',
    { update_type: 'full' },
    () => vi.mocked(openInstallerAndExit).mockRejectedValue(new Error('安装包校验失败')),
    '安装包校验失败，请重新下载',
  ],
])(
  '%s keeps an update from being installed, and the user learns why',
  async (_, changes, prepare, message) => {
    prepare()
    AppUpdater.updateInfo = { ...wgt, ...changes }
    await AppUpdater.doUpdate()
    expect(failure.mock.calls).toEqual([[message]])
    expect(restart).not.toHaveBeenCalled()
  },
)

it('an installer for the whole app is opened without comparing checksums, because the service sends a checksum only for updates of the web files', async () => {
  AppUpdater.updateInfo = { ...wgt, update_type: 'full', md5: 'other' }
  await AppUpdater.doUpdate()
  expect(download).toHaveBeenCalledWith(expect.objectContaining({ url: wgt.full_url, timeout: 120_000 }))
  expect(openInstallerAndExit).toHaveBeenCalledOnce()
})

it('the app does not restart if the user cancels the update at the last moment', async () => {
  AppUpdater.updateInfo = wgt
  vi.mocked(unpackUpdate).mockImplementation(async () => {
    AppUpdater.cancelUpdate()
    return restart
  })
  await AppUpdater.doUpdate()
  expect(restart).not.toHaveBeenCalled()
  expect(failure).not.toHaveBeenCalled()
})
