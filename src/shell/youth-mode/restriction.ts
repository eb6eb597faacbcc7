import { isExplicitlyFalse, numberOrZero } from '@/api/replies'
import { blockOf, secondsLeft, todayKey } from './block-rules'
import { createDayCount } from './day-count'
import { currentUserId, mergeRecord, readRecord, type MinorModeRecord } from './record'
import type { BlockReason, MinorModeState } from './state'
import { fieldsOf, gapsOf, isGiven, type MinorModeStatus } from './status'

/** What the state becomes by what the service says, by what the device has kept, and by the clock. */
export function createRestriction(state: MinorModeState) {
  const count = createDayCount()

  const evaluate = () => void Object.assign(state, blockOf(state))
  function showTime() {
    const { used, extra } = count.today()
    Object.assign(state, { usedSeconds: used, extraMinutes: extra })
    state.leftSeconds = secondsLeft(state)
  }

  function save(fields: MinorModeRecord = {}) {
    const stored = readRecord()
    mergeRecord({
      on: state.on,
      pwdHash: (state.hasPassword && stored?.pwdHash) || '',
      guardianSet: state.guardianSet,
      guardianPhone: state.guardianPhone,
      enabledAt: state.enabledAt,
      dailyLimit: state.dailyLimit,
      curfew: state.curfewEnabled,
      ageBand: state.ageBand,
      todayDate: todayKey(),
      todaySeconds: count.today().used,
      totalSeconds: state.totalSeconds,
      promptHideUntil: stored?.promptHideUntil ?? 0,
      days: count.kept(),
      ...fields,
    })
  }

  function turnOff() {
    Object.assign(state, { on: false, hasPassword: false, leftSeconds: -1 })
    evaluate()
  }

  /** The device restricts by itself, for as long as the service says nothing better. */
  function restrict(record: MinorModeRecord) {
    count.restore(record.days, record.todayDate, record.todaySeconds)
    Object.assign(state, {
      on: true,
      loggedIn: state.loggedIn && !isOthers(record),
      hasPassword: Boolean(record.pwdHash),
      guardianSet: record.guardianSet ?? state.guardianSet,
      guardianPhone: record.guardianPhone ?? state.guardianPhone,
      enabledAt: record.enabledAt ?? state.enabledAt,
      dailyLimit: record.dailyLimit ?? state.dailyLimit,
      curfewEnabled: record.curfew !== false,
      ageBand: record.ageBand || state.ageBand,
      totalSeconds: Math.max(record.totalSeconds ?? 0, state.totalSeconds),
      showPrompt: false,
    })
    showTime()
    evaluate()
  }

  function loadRecord() {
    const record = readRecord()
    if (record?.on) return restrict(record)
    turnOff()
    state.showPrompt = (record?.promptHideUntil ?? 0) <= Date.now()
  }

  /** A status that was overtaken by a newer one says nothing new about the time. */
  function applyStatus(status: MinorModeStatus, { isNewest = true, atStart = false } = {}) {
    const record = readRecord()
    if (isExplicitlyFalse(status.struct_ok)) {
      Object.assign(state, gapsOf(status), { serverSynced: false })
      return record?.on ? restrict(record) : turnOff()
    }
    Object.assign(state, { structOk: true, structHint: '', loggedIn: true, serverSynced: true })

    const { on, ...others } = status
    const saysOff = isGiven(on) && !on
    if (record?.on && saysOff && (isOthers(record) || (atStart && record.pwdHash))) {
      Object.assign(state, fieldsOf(others), { serverSynced: false })
      return restrict(record)
    }

    Object.assign(state, fieldsOf(status))
    if (isNewest && isGiven(status.used_seconds)) count.hear(numberOrZero(status.used_seconds))
    state.totalSeconds = Math.max(numberOrZero(status.total_seconds), state.totalSeconds)
    showTime()
    if (typeof status.show_prompt === 'boolean') state.showPrompt = status.show_prompt
    else if (!state.on) state.showPrompt = true
    evaluate()
    if (state.on && status.blocked) takeBlock(status.block_reason as BlockReason)
    if (state.on) save({ userId: currentUserId() })
    else if (record?.on) save()
  }

  /** Nobody leaves the restriction by signing in as somebody else. */
  function isOthers(record = readRecord()) {
    const user = currentUserId()
    return Boolean(record?.on && record.userId && user && record.userId !== user)
  }

  /** The service may know of a block that the device does not see. */
  function takeBlock(reason: BlockReason) {
    state.blocked = true
    state.blockReason = reason || state.blockReason || 'limit'
    state.curfewActive = state.blockReason === 'curfew'
  }

  function keep() {
    showTime()
    save()
    evaluate()
  }

  return {
    evaluate,
    showTime,
    save,
    turnOff,
    loadRecord,
    applyStatus,
    isOthers,
    /** Time that has just passed in front of the app. */
    spend(seconds: number) {
      count.add(seconds)
      state.totalSeconds += seconds
      keep()
    },
    addExtraMinutes(minutes: number) {
      count.today().extra += minutes
      keep()
    },
    applySettings({ curfew, ...settings }: MinorModeStatus) {
      Object.assign(state, fieldsOf({ ...settings, curfew_enabled: curfew }))
      keep()
    },
    forgetTime: count.forget,
  }
}
