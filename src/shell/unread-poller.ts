import { API_BASE } from '@/api/origin'
import { isSuccess, numberOrZero } from '@/api/replies'
import { emitAppEvent, listenAppEvent } from '@/platform/events'
import { request } from '@/platform/http'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

const minInterval = 1000
const maxInterval = 30_000
const step = 2000

/** Asks for the number of unread messages: quickly after a change, ever more slowly while nothing happens. */
class UnreadPoller {
  private isRunning = false
  private currentInterval = minInterval
  private lastUnreadCount = this.getCachedCount()
  /** Messages that were read here, while the service is still being told. */
  private untold = 0
  private timer?: ReturnType<typeof setTimeout>
  private pending?: AbortController
  private lastPoll = 0

  constructor() {
    // The next account's count is new even when it is the same number.
    listenAppEvent('user:logout', () => (this.lastUnreadCount = 0))
    listenAppEvent('loginEnded', () => this.forget())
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
    this.cancel()
  }

  refresh() {
    if (!this.isRunning) return this.start()
    this.currentInterval = minInterval
    const hasJustAsked = Date.now() - this.lastPoll < minInterval && !this.timer
    if (!hasJustAsked) void this.fetchUnreadCount()
  }

  /** What was read here counts at once. Polls wait for the service to know of it, or they would undo it. */
  async noteRead(count: number, told: Promise<unknown>) {
    this.cancel()
    this.untold++
    this.take(Math.max(0, this.getCachedCount() - count))
    await told.catch(() => {})
    this.untold--
    await this.fetchUnreadCount()
  }

  getCachedCount() {
    return parseInt(getStorage('unreadCount'), 10) || 0
  }

  /** One poll. It takes the place of one that is still waiting for its answer. */
  async fetchUnreadCount() {
    if (!this.isRunning || this.untold) return
    this.cancel()
    const token = getStorage<string>('token')
    if (!token) return this.stop()

    this.lastPoll = Date.now()
    const { signal } = (this.pending = new AbortController())
    try {
      const url = `${API_BASE}/index.php?action=get_unread_count`
      const { data } = await request({ url, headers: { Authorization: `Bearer ${token}` }, signal })
      if (signal.aborted) return
      if (isSuccess(data)) this.take(numberOrZero(data.data?.unread_count))
    } catch {
      if (signal.aborted) return
      this.slowDown()
    }
    this.timer = setTimeout(() => void this.fetchUnreadCount(), this.currentInterval)
  }

  /** Messages that nobody can read are no news. */
  private forget() {
    this.stop()
    this.lastUnreadCount = 0
    removeStorage('unreadCount')
    emitAppEvent('globalUnreadCountUpdate', { count: 0 })
  }

  private cancel() {
    clearTimeout(this.timer)
    this.timer = undefined
    this.pending?.abort()
  }

  private take(count: number) {
    const prevCount = this.lastUnreadCount
    this.lastUnreadCount = count
    // A count kept from an earlier run of the app, or by another user, is wrong even when nothing has changed since.
    if (count === prevCount && count === this.getCachedCount()) return this.slowDown()
    this.currentInterval = minInterval
    emitAppEvent('globalUnreadCountUpdate', { count, prevCount, hasNew: count > prevCount })
    setStorage('unreadCount', String(count))
  }

  private slowDown() {
    this.currentInterval = Math.min(this.currentInterval + step, maxInterval)
  }
}

let instance: UnreadPoller | undefined

export const unreadPoller = {
  getInstance: () => (instance ??= new UnreadPoller()),
  start: () => unreadPoller.getInstance().start(),
  stop: () => unreadPoller.getInstance().stop(),
  refresh: () => unreadPoller.getInstance().refresh(),
  noteRead: (count: number, told: Promise<unknown>) => unreadPoller.getInstance().noteRead(count, told),
  getCachedCount: () => unreadPoller.getInstance().getCachedCount(),
}
