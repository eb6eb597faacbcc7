import type { ApiReply } from '@/api/records/reply'
import { isSuccess, numberOrZero } from '@/api/replies'
import { getStorage } from '@/platform/storage'
import { currentBlock, todayKey } from './block-rules'
import type { YouthModeRequest } from './client'
import { createUsageTimers } from './usage-timers'
import { readModeRecord, removeModeRecord } from './record'
import { createStateUpdater } from './state-updater'
import type { YouthModeState } from './state'

const beatSeconds = 30
const maxLoadingMs = 1500
const supportDurationMs = 600_000

interface ControllerOptions {
  state: YouthModeState
  request: YouthModeRequest
  toast(text: string): void
  /** Leaves the current page if youth mode does not allow it. */
  enforceRouteNow(): void
}
interface StatusOptions {
  /** Ignores the reply if the reply to a newer request has already been applied. */
  ignoreIfOutdated?: boolean
  atStart?: boolean
}

export type Controller = ReturnType<typeof createYouthModeController>

/**
 * Youth mode while the app is running. Loads the status from the service, counts the time that the app is used, and
 * blocks the app during rest hours or when the time for today is used up.
 */
export function createYouthModeController({ state, request, toast, enforceRouteNow }: ControllerOptions) {
  const stateUpdater = createStateUpdater(state)
  const usageTimers = createUsageTimers({
    heartbeat: () => void countAndReportTime(),
    minute: () => void checkMinute(),
  })
  const announcedBlocks = new Set<string>()
  let isStarted = false
  let loading: Promise<void> | undefined
  let isAppVisible = false
  let lastSentNumber = 0
  let lastAppliedNumber = 0
  let supportEnd = 0
  let supportTimer: ReturnType<typeof setTimeout> | undefined

  const token = () => getStorage<string>('token')
  const isServerMode = () => Boolean(token()) && state.serverSynced

  function startHeartbeat() {
    if (isAppVisible) usageTimers.start()
  }

  /**
   * Runs `work`, which may turn youth mode on or off. If it does, starts or stops counting the time, and leaves a
   * page that is not allowed.
   */
  function applyChange(work: () => void) {
    const wasOn = state.on
    work()
    if (state.on === wasOn) return
    if (!state.on) {
      state.showExit = false
      return usageTimers.stop()
    }
    state.showPrompt = false
    startHeartbeat()
    setTimeout(enforceRouteNow)
  }

  async function send(method: 'GET' | 'POST', action: string, body?: object): Promise<ApiReply> {
    const sentToken = token()
    const reply = await request(method, action, body)
    if (Number(reply.code) === 401 && token() === sentToken) state.loggedIn = false
    return reply
  }

  /**
   * Sends a request and applies the status in a successful reply. A reply that arrives after another user has signed
   * in is ignored.
   */
  async function sendAndApplyStatus(
    action: string,
    body?: object,
    { ignoreIfOutdated = false, atStart = false }: StatusOptions = {},
  ): Promise<ApiReply> {
    const sentToken = token()
    const requestNumber = ++lastSentNumber
    const reply = await send(body ? 'POST' : 'GET', action, body)
    const isNewest = requestNumber > lastAppliedNumber
    const isOutdated = token() !== sentToken || (ignoreIfOutdated && !isNewest)
    if (isOutdated || !isSuccess(reply) || !reply.data) return reply
    lastAppliedNumber = Math.max(requestNumber, lastAppliedNumber)
    applyChange(() => stateUpdater.applyStatus(reply.data, { isNewest, atStart }))
    return reply
  }
  const refreshStatus = (atStart = false) =>
    sendAndApplyStatus('get_status', undefined, { ignoreIfOutdated: true, atStart })
  const applyStoredRecord = () => applyChange(stateUpdater.applyStoredRecord)

  function logHit(kind: string, detail = '') {
    if (token()) void request('POST', 'log_hit', { kind, detail })
  }

  /** Tells the user why the app is blocked, once a day for each reason. */
  function announceBlock() {
    const key = `${state.blockReason}|${todayKey()}`
    if (!state.on || !state.blocked || announcedBlocks.has(key)) return
    announcedBlocks.add(key)
    if (state.blockReason === 'curfew') {
      toast(`现在是休息时段（${state.curfewStart} 至次日 ${state.curfewEnd}），请明天再来`)
      logHit('curfew_hit', '进入宵禁时段')
    } else {
      toast('今日使用时长已用完，请明天再来或请监护人解锁')
      logHit('limit_hit', '每日时长已达上限')
    }
  }

  /**
   * Counts the last 30 seconds and reports them to the service. They are counted before the service replies, so that
   * a slow connection gives the user no extra time.
   */
  async function countAndReportTime() {
    if (!state.on) return
    const seconds = state.blocked ? 0 : beatSeconds
    if (seconds) stateUpdater.addUsedSeconds(seconds)
    if (!isServerMode()) stateUpdater.updateBlock()
    else if (!isSuccess(await sendAndApplyStatus('heartbeat', { seconds }, { ignoreIfOutdated: true }))) {
      stateUpdater.updateTime()
      stateUpdater.updateBlock()
    }
    announceBlock()
  }

  function blockIfDue() {
    if (state.serviceGrace && Date.now() >= supportEnd) closeServiceAssist()
    const due = currentBlock(state)
    if (due.blocked) Object.assign(state, due)
    announceBlock()
    return due.blocked
  }

  /**
   * Runs at every full minute, so that rest hours begin and end on time. The heartbeat, which counts the used time
   * every 30 seconds, would notice them up to 30 seconds late.
   */
  function checkMinute() {
    if (!blockIfDue() && state.blocked) void countAndReportTime()
  }

  async function load() {
    const timer = setTimeout(() => (state.loaded = true), maxLoadingMs)
    // Guests only have the settings that are stored on the device. Signed-in users get their settings from the
    // service. If youth mode is on in the stored settings, these apply until the service replies.
    if (!token() || readModeRecord()?.on) applyStoredRecord()
    if (token() && !isSuccess(await refreshStatus(true))) applyStoredRecord()
    clearTimeout(timer)
    state.loaded = true
  }

  async function loadSettings(force = false) {
    if (isStarted && !force) return state
    isStarted = true
    Object.assign(state, { loaded: false, loggedIn: Boolean(token()), serverSynced: true })
    loading = load().finally(() => (loading = undefined))
    await loading
    return state
  }

  async function onShow() {
    isAppVisible = true
    if (!state.on) return
    startHeartbeat()
    if (!isServerMode()) applyStoredRecord()
    stateUpdater.updateTime()
    blockIfDue()
    if (isServerMode()) await (loading ?? refreshStatus())
    blockIfDue()
  }

  function closeServiceAssist() {
    clearTimeout(supportTimer)
    state.serviceGrace = false
  }

  return {
    state,
    loadSettings,
    onShow,
    pauseHeartbeat() {
      isAppVisible = false
      usageTimers.stop()
    },
    stopHeartbeat: usageTimers.stop,
    startHeartbeat,
    logHit,

    onLogout() {
      usageTimers.stop()
      removeModeRecord()
      stateUpdater.clearUsedTime()
      isStarted = false
      Object.assign(state, { on: false, loaded: false, blocked: false, blockReason: '', curfewActive: false })
      Object.assign(state, {
        showPrompt: false,
        showExit: false,
        showGuardian: false,
        hasPassword: false,
      })
      state.serverSynced = true
    },
    /**
     * Runs after a login, and when a login has expired. Youth mode stays on when the login expires. The form for the
     * guardian's password then offers a button to log in again.
     */
    async onLoginChange() {
      if (!token()) state.loggedIn = false
      // Youth mode may be on for this account although nothing about it is stored on this device.
      else if (state.on || (await send('GET', 'get_status')).data?.on) await loadSettings(true)
    },

    /**
     * Lets the user read the support article for a while although the app is blocked, so that guardians who have
     * forgotten their password can contact customer service.
     */
    openServiceAssist(duration: number = supportDurationMs) {
      const time = Math.max(numberOrZero(duration), 0)
      clearTimeout(supportTimer)
      supportTimer = setTimeout(closeServiceAssist, time)
      supportEnd = Date.now() + time
      state.serviceGrace = true
      logHit('service_assist', '从找回密码路径进入客服协助')
    },
    closeServiceAssist,

    /** Everything from here on is only for `guardian.ts`, which changes the settings. */
    send,
    sendAndApplyStatus,
    applyChange,
    isServerMode,
    stateUpdater,
  }
}
