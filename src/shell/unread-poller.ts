import { API_BASE } from '@/api/origin'
import { isServiceReply } from '@/api/outcomes'
import { isSuccess, numberOrZero } from '@/api/replies'
import { emitAppEvent, listenAppEvent } from '@/platform/events'
import { request } from '@/platform/http'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

const minInterval = 1000
const maxInterval = 30_000
const intervalStep = 2000

/**
 * Loads the number of unread messages regularly: a second after the number has changed, and then less and less often
 * until it changes again.
 */
class UnreadPoller {
  private isRunning = false
  private currentInterval = minInterval
  private lastUnreadCount = this.getCachedCount()
  /** The number of `noteRead` calls that still wait for the service. No polls are sent meanwhile. */
  private pendingReads = 0
  private timer?: ReturnType<typeof setTimeout>
  private pendingPoll?: AbortController
  private lastPollTime = 0

  constructor() {
    // Forgets the count, so that the next user's count is announced as new (`hasNew`) even if it is the same number.
    listenAppEvent('user:logout', () => (this.lastUnreadCount = 0))
    listenAppEvent('loginExpired', () => this.clearCount())
    listenAppEvent('loginSuccess', () => this.refresh())
  }

  start() {
    if (this.isRunning || !getStorage('token')) return
    this.isRunning = true
    this.currentInterval = minInterval
    void this.fetchUnreadCount()
  }

  stop() {
    this.isRunning = false
    this.cancelPoll()
  }

  refresh() {
    if (!this.isRunning) return this.start()
    this.currentInterval = minInterval
    const hasJustPolled = Date.now() - this.lastPollTime < minInterval && !this.timer
    if (!hasJustPolled) void this.fetchUnreadCount()
  }

  /**
   * Lowers the count by the messages that the user has just read. `saving` is the request that tells the service
   * about them. Polling waits for it, because the service would still send the old count.
   */
  async noteRead(count: number, saving: Promise<unknown>) {
    this.cancelPoll()
    this.pendingReads++
    this.updateCount(Math.max(0, this.getCachedCount() - count))
    await saving.catch(() => {})
    this.pendingReads--
    await this.fetchUnreadCount()
  }

  getCachedCount() {
    return parseInt(getStorage('unreadCount'), 10) || 0
  }

  /** Loads the count now and schedules the next poll. A poll that is still waiting for its reply is cancelled. */
  async fetchUnreadCount() {
    if (!this.isRunning || this.pendingReads) return
    this.cancelPoll()
    const token = getStorage<string>('token')
    if (!token) return this.stop()

    this.lastPollTime = Date.now()
    const { signal } = (this.pendingPoll = new AbortController())
    try {
      const url = `${API_BASE}/index.php?action=get_unread_count`
      const reply = await request({ url, headers: { Authorization: `Bearer ${token}` }, signal })
      if (signal.aborted) return
      if (isSuccess(reply.data)) this.updateCount(numberOrZero(reply.data.data?.unread_count))
      else if (!isServiceReply(reply)) this.slowDown()
    } catch {
      if (signal.aborted) return
      this.slowDown()
    }
    this.timer = setTimeout(() => void this.fetchUnreadCount(), this.currentInterval)
  }

  /** Removes the unread count when the login has expired, because the messages cannot be opened without a login. */
  private clearCount() {
    this.stop()
    this.lastUnreadCount = 0
    removeStorage('unreadCount')
    emitAppEvent('globalUnreadCountUpdate', { count: 0 })
  }

  private cancelPoll() {
    clearTimeout(this.timer)
    this.timer = undefined
    this.pendingPoll?.abort()
  }

  private updateCount(count: number) {
    const prevCount = this.lastUnreadCount
    this.lastUnreadCount = count
    // If the count is the same as after the last poll, there is usually nothing to do. But the count that is stored
    // on the device may still be wrong, for example because it is from another user. Then it has to be replaced.
    if (count === prevCount && count === this.getCachedCount()) return this.slowDown()
    this.currentInterval = minInterval
    emitAppEvent('globalUnreadCountUpdate', { count, prevCount, hasNew: count > prevCount })
    setStorage('unreadCount', String(count))
  }

  private slowDown() {
    this.currentInterval = Math.min(this.currentInterval + intervalStep, maxInterval)
  }
}

let instance: UnreadPoller | undefined

export const unreadPoller = {
  getInstance: () => (instance ??= new UnreadPoller()),
  start: () => unreadPoller.getInstance().start(),
  stop: () => unreadPoller.getInstance().stop(),
  refresh: () => unreadPoller.getInstance().refresh(),
  noteRead: (count: number, saving: Promise<unknown>) => unreadPoller.getInstance().noteRead(count, saving),
  getCachedCount: () => unreadPoller.getInstance().getCachedCount(),
}
