import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { timeText } from '../../core/times.ts'
import { newYouthMode, type YouthMode } from '../youth-mode.ts'

const minPasswordLength = 6
const maxFailures = 5
const lockTimeMs = 30 * 60_000
const hideDays = 7
const dayMs = 86_400_000

const today = () => timeText().slice(0, 10)

function modeOf({ store, user }: Call): YouthMode {
  const mode = (store.youthModes[user.id] ??= newYouthMode())
  if (mode.day !== today()) Object.assign(mode, { day: today(), used_seconds: 0, extra_minutes: 0 })
  return mode
}

const addLog = (mode: YouthMode, action: string, detail = '') =>
  void mode.logs.unshift({ action, detail, time_text: timeText().slice(5, 16) })

/**
 * Returns today's limit in minutes, with the extra time that the guardian has granted. 0 means that there is no
 * limit; extra time does not change that.
 */
const limitOf = (mode: YouthMode) => (mode.daily_limit > 0 ? mode.daily_limit + mode.extra_minutes : 0)

/**
 * Returns the state of youth mode. `blocked` only means that the time limit is used up. The app checks the rest hours
 * itself, with the clock of the device. Tests can set that clock, but not the clock of the service.
 */
function statusOf(call: Call) {
  const mode = modeOf(call)
  const limit = limitOf(mode)
  const blocked = mode.on && limit > 0 && mode.used_seconds >= limit * 60
  return {
    struct_ok: true,
    on: mode.on,
    has_password: mode.password !== '',
    guardian_set: mode.guardian_phone !== '',
    guardian_phone: mode.guardian_phone,
    enabled_at: mode.enabled_at,
    daily_limit: limit,
    used_seconds: mode.used_seconds,
    total_seconds: mode.total_seconds,
    curfew_enabled: Number(mode.curfew),
    curfew_start: mode.curfew_start,
    curfew_end: mode.curfew_end,
    age_band: mode.age_band,
    max_fail: maxFailures,
    pwd_min_length: minPasswordLength,
    prompt_hide_days: hideDays,
    show_prompt: call.store.youthPrompt && !mode.on && mode.prompt_hidden_until <= Date.now(),
    blocked,
    block_reason: blocked ? 'limit' : '',
  }
}

/**
 * Checks the guardian's password and returns the user's youth mode. After too many wrong passwords no attempt is
 * accepted for 30 minutes.
 */
function verifyPassword(call: Call, password = call.body.password): YouthMode {
  const mode = modeOf(call)
  if (!mode.on) throw new Refusal('未开启未成年人模式')
  if (mode.locked_until > Date.now()) throw new Refusal('密码错误次数过多，请 30 分钟后再试')
  if (password === mode.password) {
    mode.failures = 0
    return mode
  }
  mode.failures++
  addLog(mode, 'pwd_fail')
  const attemptsLeft = maxFailures - mode.failures
  if (attemptsLeft > 0) throw new Refusal(`密码错误，还可尝试 ${attemptsLeft} 次`)
  Object.assign(mode, { failures: 0, locked_until: Date.now() + lockTimeMs })
  throw new Refusal('密码错误次数过多，请 30 分钟后再试')
}

function checkNewPassword({ body }: Call) {
  if (String(body.password ?? '').length < minPasswordLength)
    throw new Refusal(`密码至少 ${minPasswordLength} 位`)
  if (body.password !== body.confirm) throw new Refusal('两次输入的密码不一致')
}

export const minorMode: Endpoint = {
  get_status: (call) => ok(statusOf(call)),
  check_env: () => ok({ struct_ok: true }),

  heartbeat: (call) => {
    const mode = modeOf(call)
    const seconds = mode.on ? Math.min(Math.max(Number(call.body.seconds) || 0, 0), 60) : 0
    mode.used_seconds += seconds
    mode.total_seconds += seconds
    return ok(statusOf(call))
  },

  enable: (call) => {
    const mode = modeOf(call)
    checkNewPassword(call)
    if (mode.on) throw new Refusal('未成年人模式已经开启')
    const { password, guardian_phone = '' } = call.body
    Object.assign(mode, { on: true, password, guardian_phone, enabled_at: Math.floor(Date.now() / 1000) })
    addLog(mode, 'enable')
    return ok(statusOf(call), '未成年人模式已开启')
  },

  disable: (call) => {
    const mode = verifyPassword(call)
    Object.assign(mode, { on: false, password: '', guardian_phone: '' })
    addLog(mode, 'disable')
    return ok(statusOf(call), '已退出未成年人模式')
  },

  verify_password: (call) => {
    verifyPassword(call)
    return ok(statusOf(call), '校验通过')
  },

  grant_extra_time: (call) => {
    verifyPassword(call).extra_minutes += Number(call.body.minutes) || 0
    return ok(statusOf(call), '已追加时长')
  },

  update_settings: (call) => {
    const mode = verifyPassword(call)
    const { daily_limit, curfew, age_band } = call.body
    // Today's limit is the usual limit plus the extra time for today. The settings page sends today's limit back even
    // if the user has not changed it. In that case, it must not be saved as the usual limit.
    if (daily_limit !== undefined && Number(daily_limit) !== limitOf(mode))
      Object.assign(mode, { daily_limit: Number(daily_limit) || 0, extra_minutes: 0 })
    if (curfew !== undefined) mode.curfew = Number(curfew) !== 0
    if (age_band !== undefined) mode.age_band = Number(age_band) || 12
    return ok(statusOf(call), '设置已保存')
  },

  change_password: (call) => {
    const mode = verifyPassword(call, call.body.old_password)
    checkNewPassword(call)
    mode.password = call.body.password
    return ok(undefined, '密码已更新')
  },

  send_reset_code: (call) => {
    const { guardian_phone } = modeOf(call)
    if (!guardian_phone) throw new Refusal('未绑定监护人手机号')
    call.store.sentCodes[guardian_phone] = true
    return ok(undefined, '验证码已发送')
  },

  reset_password: (call) => {
    const mode = modeOf(call)
    const { sentCodes, smsCode } = call.store
    if (!sentCodes[mode.guardian_phone] || String(call.body.code) !== smsCode)
      throw new Refusal('验证码错误或已过期')
    checkNewPassword(call)
    delete sentCodes[mode.guardian_phone]
    Object.assign(mode, { password: call.body.password, failures: 0, locked_until: 0 })
    return ok(undefined, '密码已重置')
  },

  list_logs: (call) => ok({ list: verifyPassword(call).logs.slice(0, 50) }),

  hide_prompt: (call) => {
    modeOf(call).prompt_hidden_until = Date.now() + hideDays * dayMs
    return ok(undefined, `已改为 ${hideDays} 天内不再提示`)
  },
  show_prompt_again: (call) => {
    modeOf(call).prompt_hidden_until = 0
    return ok()
  },

  log_hit: (call) => {
    addLog(modeOf(call), String(call.body.kind ?? ''), String(call.body.detail ?? ''))
    return ok()
  },
}
