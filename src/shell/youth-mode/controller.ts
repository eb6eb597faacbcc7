import type { ApiReply } from '@/api/records/reply'
import { isSuccess, numberOrZero } from '@/api/replies'
import { getStorage } from '@/platform/storage'
import { blockOf, todayKey } from './block-rules'
import type { MinorModeRequest } from './client'
import { createPulse } from './pulse'
import { readRecord, removeRecord } from './record'
import { createRestriction } from './restriction'
import type { MinorModeState } from './state'

const beatSeconds = 30
const longestStart = 1500
const assistTime = 600_000

interface Surroundings {
  state: MinorModeState
  request: MinorModeRequest
  toast(text: string): void
  /** Leaves a page that is not for minors. */
  enforceRouteNow(): void
}
interface AskOptions {
  /** Gives way to whatever was asked later. */
  inPassing?: boolean
  atStart?: boolean
}

export type Controller = ReturnType<typeof createController>

/** Youth mode in the course of time: what the service says, what the device counts, and when use is blocked. */
export function createController({ state, request, toast, enforceRouteNow }: Surroundings) {
  const restriction = createRestriction(state)
  const pulse = createPulse({ beat: () => void beat(), minute: () => void passMinute() })
  const announced = new Set<string>()
  let isStarted = false
  let loading: Promise<void> | undefined
  let isInFront = false
  let asked = 0
  let applied = 0
  let assistEnd = 0
  let assistTimer: ReturnType<typeof setTimeout> | undefined

  const token = () => getStorage<string>('token')
  const isServerMode = () => Boolean(token()) && state.serverSynced

  function startHeartbeat() {
    if (isInFront) pulse.start()
  }

  /** Whatever turns the mode on or off, the same follows from it. */
  function change(work: () => void) {
    const wasOn = state.on
    work()
    if (state.on === wasOn) return
    if (!state.on) {
      state.showExit = false
      return pulse.stop()
    }
    state.showPrompt = false
    startHeartbeat()
    setTimeout(enforceRouteNow)
  }

  async function ask(method: 'GET' | 'POST', action: string, body?: object): Promise<ApiReply> {
    const carried = token()
    const reply = await request(method, action, body)
    if (Number(reply.code) === 401 && token() === carried) state.loggedIn = false
    return reply
  }

  /** Takes over the status that comes with a yes, unless the login has changed meanwhile. */
  async function askStatus(
    action: string,
    body?: object,
    { inPassing = false, atStart = false }: AskOptions = {},
  ): Promise<ApiReply> {
    const carried = token()
    const order = ++asked
    const reply = await ask(body ? 'POST' : 'GET', action, body)
    const isNewest = order > applied
    const isLate = token() !== carried || (inPassing && !isNewest)
    if (isLate || !isSuccess(reply) || !reply.data) return reply
    applied = Math.max(order, applied)
    change(() => restriction.applyStatus(reply.data, { isNewest, atStart }))
    return reply
  }
  const refresh = (atStart = false) => askStatus('get_status', undefined, { inPassing: true, atStart })
  const loadRecord = () => change(restriction.loadRecord)

  function logHit(kind: string, detail = '') {
    if (token()) void request('POST', 'log_hit', { kind, detail })
  }

  /** Each reason once a day. */
  function announce() {
    const key = `${state.blockReason}|${todayKey()}`
    if (!state.on || !state.blocked || announced.has(key)) return
    announced.add(key)
    if (state.blockReason === 'curfew') {
      toast(`现在是休息时段（${state.curfewStart} 至次日 ${state.curfewEnd}），请明天再来`)
      logHit('curfew_hit', '进入宵禁时段')
    } else {
      toast('今日使用时长已用完，请明天再来或请监护人解锁')
      logHit('limit_hit', '每日时长已达上限')
    }
  }

  /** The time counts before the service has answered, so that a slow line gives nobody more of it. */
  async function beat() {
    if (!state.on) return
    const seconds = state.blocked ? 0 : beatSeconds
    if (seconds) restriction.spend(seconds)
    if (!isServerMode()) restriction.evaluate()
    else if (!isSuccess(await askStatus('heartbeat', { seconds }, { inPassing: true }))) {
      restriction.showTime()
      restriction.evaluate()
    }
    announce()
  }

  function blockInTime() {
    if (state.serviceGrace && Date.now() >= assistEnd) closeServiceAssist()
    const due = blockOf(state)
    if (due.blocked) Object.assign(state, due)
    announce()
    return due.blocked
  }

  /** Rest hours begin and end with a minute, not with a heartbeat. */
  function passMinute() {
    if (!blockInTime() && state.blocked) void beat()
  }

  async function load() {
    const timer = setTimeout(() => (state.loaded = true), longestStart)
    // What the device has kept holds until the service has answered.
    if (!token() || readRecord()?.on) loadRecord()
    if (token() && !isSuccess(await refresh(true))) loadRecord()
    clearTimeout(timer)
    state.loaded = true
  }

  async function init(force = false) {
    if (isStarted && !force) return state
    isStarted = true
    Object.assign(state, { loaded: false, loggedIn: Boolean(token()), serverSynced: true })
    loading = load().finally(() => (loading = undefined))
    await loading
    return state
  }

  async function onShow() {
    isInFront = true
    if (!state.on) return
    startHeartbeat()
    if (!isServerMode()) loadRecord()
    restriction.showTime()
    blockInTime()
    if (isServerMode()) await (loading ?? refresh())
    blockInTime()
  }

  function closeServiceAssist() {
    clearTimeout(assistTimer)
    state.serviceGrace = false
  }

  return {
    state,
    init,
    onShow,
    pauseHeartbeat() {
      isInFront = false
      pulse.stop()
    },
    stopHeartbeat: pulse.stop,
    startHeartbeat,
    logHit,

    onLogout() {
      pulse.stop()
      removeRecord()
      restriction.forgetTime()
      isStarted = false
      Object.assign(state, { on: false, loaded: false, blocked: false, blockReason: '', curfewActive: false })
      Object.assign(state, { showPrompt: false, showExit: false, showGuardian: false, hasPassword: false })
      state.serverSynced = true
    },
    /** The service or the user has ended the login: the restriction stays, and offers the way to a new one. */
    async noteLogin() {
      if (!token()) state.loggedIn = false
      // Whoever has just signed in may be a minor, on a device that knows nothing of it.
      else if (state.on || (await ask('GET', 'get_status')).data?.on) await init(true)
    },

    /** For a while the article of the customer service can be read in spite of a block. */
    openServiceAssist(duration: number = assistTime) {
      const time = Math.max(numberOrZero(duration), 0)
      clearTimeout(assistTimer)
      assistTimer = setTimeout(closeServiceAssist, time)
      assistEnd = Date.now() + time
      state.serviceGrace = true
      logHit('service_assist', '从找回密码路径进入客服协助')
    },
    closeServiceAssist,

    /** For what guardians do: see `guardian.ts`. */
    ask,
    askStatus,
    change,
    isServerMode,
    restriction,
  }
}
