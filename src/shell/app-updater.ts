import {
  containsAny,
  updateNetworkKeywords,
  updatePackageKeywords,
  updateStorageKeywords,
} from '@/api/failure-keywords'
import { LIVE_SERVICE_ORIGIN } from '@/api/origin'
import { isSuccess } from '@/api/replies'
import { emitAppEvent } from '@/platform/events'
import { download, request } from '@/platform/http'
import type { LocalFile } from '@/platform/local-file'
import { simulatedVersion, openInstallerAndExit, unpackUpdate } from '@/platform/app-updates'
import { navigateTo, pageStack } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { openExternal, systemInfo } from '@/platform/system'
import { appInfo } from './app-info'

export interface VersionInfo {
  has_update?: boolean
  /** `"wgt"` for a package that replaces the app's web files. Any other value stands for a full installer. */
  update_type?: string
  wgt_url?: string
  /** The checksum of the file at `wgt_url`. Full installers need none, since the system verifies them. */
  md5?: string
  full_url?: string
  latest_version?: string
  update_log?: string
  package_size?: string
  update_time?: string | number
}

type ProgressListener = (percent: number, received: number, total: number) => void

const updatePage = 'pages/update/update-modal'
const pieceSize = 1024 * 1024

/**
 * Returns the address of an update package if it is safe to download, or throws. The package replaces the app, so it
 * must come over https. Plain http is only allowed from the host that serves the app, as in development.
 */
function requireSafeAddress(address = '') {
  const { protocol, hostname, href } = new URL(address)
  const isThisMachine =
    protocol === 'http:' && location.protocol === 'http:' && hostname === location.hostname
  if (protocol !== 'https:' && !isThisMachine) throw new Error('下载地址不安全')
  return href
}

class Updater {
  /** The newest version that the service has announced. The update page shows and installs it. */
  updateInfo?: VersionInfo
  private downloadTask?: AbortController
  /**
   * Versions that the user has postponed. They are not offered again until the app restarts, so that writers are
   * interrupted only once.
   */
  private readonly postponedVersions = new Set<string | undefined>()

  /**
   * Opens the update page if the service has a newer version. A failed check is ignored, and the user is not told.
   */
  async checkUpdate(): Promise<VersionInfo | undefined> {
    try {
      const info = await this.requestServerVersion(this.getCurrentVersion())
      if (info?.has_update) {
        this.updateInfo = info
        await this.showUpdateModal()
      }
      return info
    } catch {
      return undefined
    }
  }

  getCurrentVersion() {
    const { version, versionCode } = systemInfo()
    return { version: simulatedVersion() || version, versionCode }
  }

  async requestServerVersion(current: { version: string; versionCode: number }): Promise<VersionInfo> {
    const { data: reply } = await request({
      url: `${LIVE_SERVICE_ORIGIN}/api/version.php?action=check`,
      data: {
        app_id: appInfo.id,
        platform: systemInfo().platform,
        version: current.version,
        version_code: current.versionCode,
      },
    })
    if (!isSuccess(reply)) throw new Error(reply?.message)
    return reply.data
  }

  async showUpdateModal() {
    const isOpen = pageStack.some((page) => page.entry.path === updatePage)
    if (!isOpen && !this.postponedVersions.has(this.updateInfo?.latest_version)) await navigateTo(updatePage)
  }

  postpone() {
    this.postponedVersions.add(this.updateInfo?.latest_version)
    try {
      setStorage('update_later_time', Date.now())
    } catch {
      // The device is full. The update is postponed anyway, because `postponedVersions` contains its version.
    }
  }

  /** Downloads and installs `updateInfo`. Failures are reported with the event `update-error`. */
  async doUpdate(onProgress?: ProgressListener) {
    if (this.downloadTask) return
    const task = (this.downloadTask = new AbortController())
    try {
      if (!this.updateInfo) throw new Error('还没有新版本')
      const install = this.updateInfo.update_type === 'wgt' ? this.updateWGT : this.updateFull
      await install.call(this, this.updateInfo, task.signal, onProgress)
    } catch (error) {
      if (!task.signal.aborted) this.handleUpdateError(error)
    } finally {
      if (this.downloadTask === task) this.downloadTask = undefined
    }
  }

  /** Cancels the update. Nothing is installed after this call, even if the download is already complete. */
  cancelUpdate() {
    this.downloadTask?.abort()
    this.downloadTask = undefined
  }

  private async updateWGT(release: VersionInfo, signal: AbortSignal, onProgress?: ProgressListener) {
    const file = await this.downloadPackage(release.wgt_url, 60_000, signal, onProgress)
    const digest = await this.calculateMD5(file)
    if (digest !== release.md5?.toLowerCase()) throw new Error('安装包校验失败')
    const restart = await unpackUpdate(file, release.latest_version ?? '')
    signal.throwIfAborted()
    await restart()
  }

  private async updateFull(release: VersionInfo, signal: AbortSignal, onProgress?: ProgressListener) {
    if (systemInfo().platform === 'ios') return this.openAppStore()
    const file = await this.downloadPackage(release.full_url, 120_000, signal, onProgress)
    signal.throwIfAborted()
    await openInstallerAndExit(file, release.latest_version ?? '')
  }

  private openAppStore() {
    const link = `itms-apps://itunes.apple.com/app/id${appInfo.appStoreId}`
    if (!appInfo.appStoreId || !openExternal(link)) throw new Error('无法打开App Store')
  }

  private downloadPackage(
    url: string | undefined,
    timeout: number,
    signal: AbortSignal,
    onProgress?: ProgressListener,
  ) {
    return download({
      url: requireSafeAddress(url),
      timeout,
      signal,
      onProgress: (received, total) =>
        onProgress?.(total ? Math.round((received / total) * 100) : 0, received, total),
    })
  }

  async calculateMD5({ blob }: Pick<LocalFile, 'blob'>) {
    const [{ md5 }, { bytesToHex }] = await Promise.all([
      import('@noble/hashes/legacy.js'),
      import('@noble/hashes/utils.js'),
    ])
    const hash = md5.create()
    for (let at = 0; at < blob.size; at += pieceSize)
      hash.update(new Uint8Array(await blob.slice(at, at + pieceSize).arrayBuffer()))
    return bytesToHex(hash.digest())
  }

  private handleUpdateError(error: unknown) {
    const cause = error instanceof Error ? error.message : String(error)
    const message = containsAny(cause, updateNetworkKeywords)
      ? '网络连接失败，请检查网络后重试'
      : containsAny(cause, updateStorageKeywords)
        ? '存储空间不足，请清理后重试'
        : containsAny(cause, updatePackageKeywords)
          ? '安装包校验失败，请重新下载'
          : '更新失败，请重试'
    emitAppEvent('update-error', { message })
  }
}

export const AppUpdater = new Updater()
