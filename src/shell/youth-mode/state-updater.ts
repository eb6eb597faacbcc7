import { isExplicitlyFalse, numberOrZero } from '@/api/replies'
import { currentBlock, secondsLeft, todayKey } from './block-rules'
import { createUsedTime } from './used-time'
import { currentUserId, mergeModeRecord, readModeRecord, type MinorModeRecord } from './record'
import type { BlockReason, YouthModeState } from './state'
import { stateFields, missingDatabaseParts, isGiven, type MinorModeStatus } from './status'

/**
 * Updates the state of youth mode from the status that the service sends, the record that is stored on the device,
 * and the clock.
 */
export function createStateUpdater(state: YouthModeState) {
  const usedTime = createUsedTime()

  const updateBlock = () => void Object.assign(state, currentBlock(state))
  function updateTime() {
    const { used, extra } = usedTime.today()
    Object.assign(state, { usedSeconds: used, extraMinutes: extra })
    state.leftSeconds = secondsLeft(state)
  }

  function saveRecord(fields: MinorModeRecord = {}) {
    const stored = readModeRecord()
    mergeModeRecord({
      on: state.on,
      pwdHash: (state.hasPassword && stored?.pwdHash) || '',
      guardianSet: state.guardianSet,
      guardianPhone: state.guardianPhone,
      enabledAt: state.enabledAt,
      dailyLimit: state.dailyLimit,
      curfew: state.curfewEnabled,
      ageBand: state.ageBand,
      todayDate: todayKey(),
      todaySeconds: usedTime.today().used,
      totalSeconds: state.totalSeconds,
      promptHideUntil: stored?.promptHideUntil ?? 0,
      days: usedTime.recentDays(),
      ...fields,
    })
  }

  function turnOff() {
    Object.assign(state, { on: false, hasPassword: false, leftSeconds: -1 })
    updateBlock()
  }

  /**
   * Turns youth mode on with the settings that are stored on the device. Used until the service sends a status that
   * replaces them.
   */
  function applyRecord(record: MinorModeRecord) {
    usedTime.restore(record.days, record.todayDate, record.todaySeconds)
    Object.assign(state, {
      on: true,
      loggedIn: state.loggedIn && !isSetByOtherUser(record),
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
    updateTime()
    updateBlock()
  }

  function applyStoredRecord() {
    const record = readModeRecord()
    if (record?.on) return applyRecord(record)
    turnOff()
    state.showPrompt = (record?.promptHideUntil ?? 0) <= Date.now()
  }

  /**
   * Applies a status that the service has sent.
   *
   * `isNewest` is false if the reply to a newer request has already been applied. The used time in `status` is then
   * outdated and ignored.
   *
   * `atStart` is true if `loadSettings` has requested the status: at a start of the app, but also after a login. Such
   * a status cannot turn youth mode off if a hash of the guardian's password is stored on this device (`pwdHash`).
   * Youth mode then stays on until a guardian enters the password, which the device itself checks.
   */
  function applyStatus(status: MinorModeStatus, { isNewest = true, atStart = false } = {}) {
    const record = readModeRecord()
    // `struct_ok` is false if the database of the service lacks tables or columns for youth mode.
    if (isExplicitlyFalse(status.struct_ok)) {
      Object.assign(state, missingDatabaseParts(status), { serverSynced: false })
      return record?.on ? applyRecord(record) : turnOff()
    }
    Object.assign(state, {
      structOk: true,
      structHint: '',
      loggedIn: true,
      serverSynced: true,
    })

    const { on, ...others } = status
    const saysOff = isGiven(on) && !on
    if (record?.on && saysOff && (isSetByOtherUser(record) || (atStart && record.pwdHash))) {
      Object.assign(state, stateFields(others), { serverSynced: false })
      return applyRecord(record)
    }

    Object.assign(state, stateFields(status))
    if (isNewest && isGiven(status.used_seconds))
      usedTime.applyServiceCount(numberOrZero(status.used_seconds))
    state.totalSeconds = Math.max(numberOrZero(status.total_seconds), state.totalSeconds)
    updateTime()
    if (typeof status.show_prompt === 'boolean') state.showPrompt = status.show_prompt
    else if (!state.on) state.showPrompt = true
    updateBlock()
    if (state.on && status.blocked) applyServiceBlock(status.block_reason as BlockReason)
    if (state.on) saveRecord({ userId: currentUserId() })
    else if (record?.on) saveRecord()
  }

  /** Whether another account has turned youth mode on. Signing in with a different account must not turn it off. */
  function isSetByOtherUser(record = readModeRecord()) {
    const user = currentUserId()
    return Boolean(record?.on && record.userId && user && record.userId !== user)
  }

  /** Blocks the app because the service says so, for a reason that the device may not know about. */
  function applyServiceBlock(reason: BlockReason) {
    state.blocked = true
    state.blockReason = reason || state.blockReason || 'limit'
    state.curfewActive = state.blockReason === 'curfew'
  }

  function saveAndUpdate() {
    updateTime()
    saveRecord()
    updateBlock()
  }

  return {
    updateBlock,
    updateTime,
    saveRecord,
    turnOff,
    applyStoredRecord,
    applyStatus,
    isSetByOtherUser,
    addUsedSeconds(seconds: number) {
      usedTime.addSeconds(seconds)
      state.totalSeconds += seconds
      saveAndUpdate()
    },
    addExtraMinutes(minutes: number) {
      usedTime.today().extra += minutes
      saveAndUpdate()
    },
    applySettings({ curfew, ...settings }: MinorModeStatus) {
      Object.assign(state, stateFields({ ...settings, curfew_enabled: curfew }))
      saveAndUpdate()
    },
    clearUsedTime: usedTime.clear,
  }
}
