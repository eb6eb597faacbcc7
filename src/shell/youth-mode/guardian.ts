import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyText } from '@/api/replies'
import { reLaunch } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import type { Controller } from './controller'
import { goDiscoverArticle } from './page-rules'
import { mergeRecord, passwordDigest, readRecord, removeRecord } from './record'
import { isGiven } from './status'

export interface GuardianSettings {
  daily_limit?: number
  /** 1 is on. */
  curfew?: number
  age_band?: number
}

const dayLength = 86_400_000
const yes = (msg: string): ApiReply => ({ code: 200, msg })
const no = (msg: string): ApiReply => ({ code: 400, msg })
/** Nobody can check the password before its own account is signed in. */
const loginNeeded: ApiReply = { code: 401, needLogin: true, msg: '请先登录，再输入监护人密码' }
const noSms = no('本地限制模式不支持短信重置，请先登录后设置监护人手机号')

/** What guardians change. Nothing here rejects: a reply with the code 200 is a yes. */
export function createGuardian(mode: Controller) {
  const { state, restriction, logHit } = mode
  /** The service can check the password of the account that is signed in, and of no other. */
  const isServerMode = () => mode.isServerMode() && !restriction.isOthers()
  const isLoggedIn = () => Boolean(getStorage('token'))

  const orLogin = (reply: ApiReply) => (Number(reply.code) === 401 ? loginNeeded : reply)
  const post = async (action: string, body: object) => orLogin(await mode.ask('POST', action, body))
  /** A yes may come without the status that follows from it. */
  async function askStatus(action: string, body: object) {
    const reply = await mode.askStatus(action, body)
    if (isSuccess(reply) && !isGiven(reply.data?.on)) await mode.askStatus('get_status')
    return reply
  }
  const change = async (action: string, body: object) => orLogin(await askStatus(action, body))
  const isOffThere = (reply: ApiReply) => replyText(reply, '').includes('未开启')

  function logged(reply: ApiReply, kind: string, detail: string) {
    if (isSuccess(reply)) logHit(kind, detail)
    return reply
  }

  /** Against the password that was last changed on this device, if any was. */
  async function checkHere(password: string, refusal = '密码错误'): Promise<ApiReply> {
    if (restriction.isOthers()) return loginNeeded
    const digest = readRecord()?.pwdHash
    if (!digest) return state.loggedIn ? no(refusal) : loginNeeded
    return digest === (await passwordDigest(password)) ? yes('校验通过') : no(refusal)
  }

  async function verifyPassword(password: string): Promise<ApiReply> {
    if (!isServerMode()) return checkHere(password)
    const reply = await change('verify_password', { password })
    if (isSuccess(reply) || reply.needLogin) return reply
    const isOnHere = isOffThere(reply) && readRecord()?.on
    if (!isOnHere || !isSuccess(await checkHere(password))) return no(replyText(reply, '密码错误'))
    state.serverSynced = false
    mode.change(restriction.loadRecord)
    return yes('校验通过（本机限制）')
  }

  /** A service that refuses may have turned the mode on before, when its answer was lost: then it knows the password. */
  const wasEnabled = async (refusal: ApiReply, password: string) =>
    Number(refusal.code) > 0 && isSuccess(await askStatus('verify_password', { password }))

  let unanswered = ''
  /** Without an answer, or from a service that has failed, it may hold already: then the service knows it. */
  async function setPassword(action: string, body: { password: string; [field: string]: string }) {
    const reply = await post(action, body)
    const { password } = body
    const code = Number(reply.code)
    if (!(code > 0) || code >= 500) unanswered = password
    const mayHold = unanswered === password && !isSuccess(reply)
    return mayHold && isSuccess(await post('verify_password', { password })) ? yes('密码已更新') : reply
  }

  async function changeHere(password: string, work: () => void, done: string): Promise<ApiReply> {
    const check = await checkHere(password)
    if (!isSuccess(check)) return check
    work()
    return yes(done)
  }

  function leave() {
    mode.change(restriction.turnOff)
    Object.assign(state, { showExit: false, showGuardian: false, showPrompt: false })
    removeRecord()
    reLaunch('/pages/index/index').catch(() => {})
  }

  function problemOf(password: string, confirm: string) {
    const shortest = state.pwdMinLength || 6
    if (password !== confirm) return '两次输入的新密码不一致'
    return password.length < shortest ? `密码至少 ${shortest} 位` : ''
  }

  return {
    verifyPassword,

    async enable(password: string, confirm: string, phone = ''): Promise<ApiReply> {
      if (!isLoggedIn()) return { code: 401, needLogin: true, msg: '开启未成年人模式需要先登录账号' }
      const reply = await askStatus('enable', { password, confirm, guardian_phone: phone })
      if (!isSuccess(reply) && !(await wasEnabled(reply, password))) return reply
      state.showPrompt = false
      mode.startHeartbeat()
      await goDiscoverArticle()
      return { ...reply, code: 200 }
    },

    async disable(password: string): Promise<ApiReply> {
      if (!isServerMode()) return changeHere(password, leave, '已退出未成年人模式')
      const reply = await change('disable', { password })
      // It may have been turned off before, when the answer was lost.
      if (!isSuccess(reply) && !isOffThere(reply)) return reply
      leave()
      return { ...reply, code: 200 }
    },

    async grantExtraTime(password: string, minutes = 15): Promise<ApiReply> {
      const reply = isServerMode()
        ? await change('grant_extra_time', { password, minutes })
        : await changeHere(password, () => restriction.addExtraMinutes(minutes), '已追加时长')
      return logged(reply, 'guardian_extend', `追加 ${minutes} 分钟`)
    },

    async updateSettings(password: string, settings: GuardianSettings): Promise<ApiReply> {
      const reply = isServerMode()
        ? await change('update_settings', { password, ...settings })
        : await changeHere(password, () => restriction.applySettings({ ...settings }), '设置已保存')
      return logged(reply, 'update_settings', JSON.stringify(settings))
    },

    async changePassword(old: string, password: string, confirm: string): Promise<ApiReply> {
      const problem = problemOf(password, confirm)
      if (problem) return no(problem)
      if (isServerMode()) {
        const reply = await setPassword('change_password', { old_password: old, password, confirm })
        return logged(reply, 'change_pwd', '修改密码')
      }
      const check = await checkHere(old, '原密码错误')
      if (!isSuccess(check)) return check
      mergeRecord({ pwdHash: await passwordDigest(password) })
      return logged(yes('密码已更新'), 'change_pwd', '修改密码')
    },

    canSmsReset: () => isServerMode() && state.guardianSet && Boolean(state.guardianPhone),

    async sendResetCode(): Promise<ApiReply> {
      if (!isServerMode()) return noSms
      return logged(await post('send_reset_code', {}), 'send_reset_code', '发送重置验证码')
    },

    async resetPassword(code: string, password: string, confirm: string): Promise<ApiReply> {
      if (!isServerMode()) return noSms
      const problem = problemOf(password, confirm)
      if (problem) return no(problem)
      const reply = await setPassword('reset_password', { code, password, confirm })
      if (isSuccess(reply)) Object.assign(state, { guardianPanel: 'auth', showGuardian: false })
      return logged(reply, 'reset_pwd', '重置密码')
    },

    async listLogs(password: string): Promise<ApiReply> {
      const none = { list: [] }
      if (!isServerMode()) return { code: 200, data: none }
      const reply = await post('list_logs', { password })
      if (isSuccess(reply)) return reply
      return { code: reply.code ?? 400, msg: replyText(reply, '获取失败'), data: none }
    },

    async hidePrompt(): Promise<ApiReply> {
      const days = state.promptHideDays || 7
      const reply = isLoggedIn() ? await post('hide_prompt', {}) : yes(`已改为 ${days} 天内不再提示`)
      if (!isSuccess(reply)) return reply
      restriction.save({ promptHideUntil: Date.now() + days * dayLength })
      state.showPrompt = false
      return logged(reply, 'prompt_hide', '不再提示')
    },

    async showPromptAgain(): Promise<ApiReply> {
      const reply = isLoggedIn() ? await post('show_prompt_again', {}) : yes('')
      restriction.save({ promptHideUntil: 0 })
      state.showPrompt = true
      return isSuccess(reply) ? reply : yes('')
    },

    /** The way in from a menu: the offer to turn youth mode on, else the guardian's settings. */
    openEnablePanel() {
      if (state.on) return Object.assign(state, { guardianPanel: 'auth', showGuardian: true })
      mergeRecord({ promptHideUntil: 0 })
      if (isLoggedIn()) void post('show_prompt_again', {})
      return Object.assign(state, { loaded: true, showGuardian: false, showPrompt: true, showExit: false })
    },

    openResetPanel() {
      Object.assign(state, { guardianPanel: 'reset', showExit: false, showGuardian: true })
    },

    checkEnv: () => mode.ask('GET', 'check_env'),
  }
}
