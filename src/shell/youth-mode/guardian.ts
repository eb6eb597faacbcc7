import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyText } from '@/api/replies'
import { reLaunch } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import type { Controller } from './controller'
import { goDiscoverArticle } from './page-rules'
import { mergeModeRecord, passwordDigest, readModeRecord, removeModeRecord } from './record'
import { isGiven } from './status'

export interface GuardianSettings {
  daily_limit?: number
  /** 1 turns the rest hours on, 0 turns them off. */
  curfew?: number
  age_band?: number
}

const dayLength = 86_400_000
const success = (msg: string): ApiReply => ({ code: 200, msg })
const refusal = (msg: string): ApiReply => ({ code: 400, msg })
/** Returned if the password can only be checked while the account that it belongs to is signed in. */
const loginNeeded: ApiReply = { code: 401, needLogin: true, msg: '请先登录，再输入监护人密码' }
const smsUnavailable = refusal('本地限制模式不支持短信重置，请先登录后设置监护人手机号')

/**
 * What guardians can do, such as turning youth mode off or adding time. The functions never reject: a reply with the
 * code 200 means success, and every other one has a reason in `msg`.
 */
export function createGuardian(mode: Controller) {
  const { state, stateUpdater, logHit } = mode
  /**
   * Whether the service can check the guardian's password. The password belongs to the account that has turned youth
   * mode on, so the service cannot check it while another account is signed in.
   */
  const canAskService = () => mode.isServerMode() && !stateUpdater.isSetByOtherUser()
  const isLoggedIn = () => Boolean(getStorage('token'))

  const withLoginReason = (reply: ApiReply) => (Number(reply.code) === 401 ? loginNeeded : reply)
  const post = async (action: string, body: object) => withLoginReason(await mode.send('POST', action, body))
  /**
   * Sends a request of the guardian, such as a new time limit. If the service accepts it, but does not reply with the
   * new status of youth mode, loads this status as well.
   */
  async function sendAndLoadStatus(action: string, body: object) {
    const reply = await mode.sendAndApplyStatus(action, body)
    if (isSuccess(reply) && !isGiven(reply.data?.on)) await mode.sendAndApplyStatus('get_status')
    return reply
  }
  const sendWithLoginReason = async (action: string, body: object) =>
    withLoginReason(await sendAndLoadStatus(action, body))
  const saysAlreadyOff = (reply: ApiReply) => replyText(reply, '').includes('未开启')

  function logIfSuccess(reply: ApiReply, kind: string, detail: string) {
    if (isSuccess(reply)) logHit(kind, detail)
    return reply
  }

  /**
   * Compares the password with the hash that is stored on the device. If there is no hash, only the service can check
   * the password.
   */
  async function checkOnDevice(password: string, refusalText = '密码错误'): Promise<ApiReply> {
    if (stateUpdater.isSetByOtherUser()) return loginNeeded
    const digest = readModeRecord()?.pwdHash
    if (!digest) return state.loggedIn ? refusal(refusalText) : loginNeeded
    return digest === (await passwordDigest(password)) ? success('校验通过') : refusal(refusalText)
  }

  async function verifyPassword(password: string): Promise<ApiReply> {
    if (!canAskService()) return checkOnDevice(password)
    const reply = await sendWithLoginReason('verify_password', { password })
    if (isSuccess(reply) || reply.needLogin) return reply
    const isDeviceRestricted = saysAlreadyOff(reply) && readModeRecord()?.on
    if (!isDeviceRestricted || !isSuccess(await checkOnDevice(password)))
      return refusal(replyText(reply, '密码错误'))
    state.serverSynced = false
    mode.applyChange(stateUpdater.applyStoredRecord)
    return success('校验通过（本机限制）')
  }

  /**
   * Whether youth mode is already on with this password. An earlier attempt may have turned it on, although its reply
   * was lost. The service then refuses to turn youth mode on again, but accepts the password.
   *
   * If the password is wrong, youth mode may have been turned on on another device. It then applies here, too.
   */
  async function isAlreadyEnabled(reply: ApiReply, password: string) {
    if (!(Number(reply.code) > 0)) return false
    const check = await sendAndLoadStatus('verify_password', { password })
    if (isSuccess(check)) return true
    if (saysAlreadyOff(check)) return false
    const { data } = await mode.send('GET', 'get_status')
    if (data?.on) mode.applyChange(() => stateUpdater.applyStatus(data))
    return false
  }

  let passwordWithoutReply = ''
  /**
   * Saves a new password. If the reply is lost, the service may have saved the password anyway. When the user tries
   * again, the service then refuses the request, because the old password or the SMS code in it is no longer valid.
   *
   * So after a lost reply, and after a refusal that follows it, this function checks whether the new password is
   * already valid.
   */
  async function setPassword(action: string, body: { password: string; [field: string]: string }) {
    const reply = await post(action, body)
    const { password } = body
    const code = Number(reply.code)
    if (!(code > 0) || code >= 500) passwordWithoutReply = password
    const mayBeSaved = passwordWithoutReply === password && !isSuccess(reply)
    return mayBeSaved && isSuccess(await post('verify_password', { password }))
      ? success('密码已更新')
      : reply
  }

  async function changeOnDevice(
    password: string,
    applyChange: () => void,
    successText: string,
  ): Promise<ApiReply> {
    const check = await checkOnDevice(password)
    if (!isSuccess(check)) return check
    applyChange()
    return success(successText)
  }

  function turnOffAndGoHome() {
    mode.applyChange(stateUpdater.turnOff)
    Object.assign(state, { showExit: false, showGuardian: false, showPrompt: false })
    removeModeRecord()
    reLaunch('/pages/index/index').catch(() => {})
  }

  function newPasswordProblem(password: string, repeatedPassword: string) {
    const minLength = state.pwdMinLength || 6
    if (password !== repeatedPassword) return '两次输入的新密码不一致'
    return password.length < minLength ? `密码至少 ${minLength} 位` : ''
  }

  return {
    verifyPassword,

    async enable(password: string, repeatedPassword: string, phone = ''): Promise<ApiReply> {
      if (!isLoggedIn()) return { code: 401, needLogin: true, msg: '开启未成年人模式需要先登录账号' }
      const reply = await sendAndLoadStatus('enable', {
        password,
        confirm: repeatedPassword,
        guardian_phone: phone,
      })
      if (!isSuccess(reply) && !(await isAlreadyEnabled(reply, password))) return reply
      state.showPrompt = false
      mode.startHeartbeat()
      await goDiscoverArticle()
      return { ...reply, code: 200 }
    },

    async disable(password: string): Promise<ApiReply> {
      if (!canAskService()) return changeOnDevice(password, turnOffAndGoHome, '已退出未成年人模式')
      const reply = await sendWithLoginReason('disable', { password })
      // If the service says that youth mode is already off, an earlier attempt has succeeded and only its reply was
      // lost.
      if (!isSuccess(reply) && !saysAlreadyOff(reply)) return reply
      turnOffAndGoHome()
      return { ...reply, code: 200 }
    },

    async grantExtraTime(password: string, minutes = 15): Promise<ApiReply> {
      const reply = canAskService()
        ? await sendWithLoginReason('grant_extra_time', { password, minutes })
        : await changeOnDevice(password, () => stateUpdater.addExtraMinutes(minutes), '已追加时长')
      return logIfSuccess(reply, 'guardian_extend', `追加 ${minutes} 分钟`)
    },

    async updateSettings(password: string, settings: GuardianSettings): Promise<ApiReply> {
      const reply = canAskService()
        ? await sendWithLoginReason('update_settings', { password, ...settings })
        : await changeOnDevice(password, () => stateUpdater.applySettings({ ...settings }), '设置已保存')
      return logIfSuccess(reply, 'update_settings', JSON.stringify(settings))
    },

    async changePassword(oldPassword: string, password: string, repeatedPassword: string): Promise<ApiReply> {
      const problem = newPasswordProblem(password, repeatedPassword)
      if (problem) return refusal(problem)
      if (canAskService()) {
        const reply = await setPassword('change_password', {
          old_password: oldPassword,
          password,
          confirm: repeatedPassword,
        })
        return logIfSuccess(reply, 'change_pwd', '修改密码')
      }
      const check = await checkOnDevice(oldPassword, '原密码错误')
      if (!isSuccess(check)) return check
      mergeModeRecord({ pwdHash: await passwordDigest(password) })
      return logIfSuccess(success('密码已更新'), 'change_pwd', '修改密码')
    },

    canSmsReset: () => canAskService() && state.guardianSet && Boolean(state.guardianPhone),

    async sendResetCode(): Promise<ApiReply> {
      if (!canAskService()) return smsUnavailable
      return logIfSuccess(await post('send_reset_code', {}), 'send_reset_code', '发送重置验证码')
    },

    async resetPassword(code: string, password: string, repeatedPassword: string): Promise<ApiReply> {
      if (!canAskService()) return smsUnavailable
      const problem = newPasswordProblem(password, repeatedPassword)
      if (problem) return refusal(problem)
      const reply = await setPassword('reset_password', { code, password, confirm: repeatedPassword })
      if (isSuccess(reply)) Object.assign(state, { guardianPanel: 'auth', showGuardian: false })
      return logIfSuccess(reply, 'reset_pwd', '重置密码')
    },

    async listLogs(password: string): Promise<ApiReply> {
      const none = { list: [] }
      if (!canAskService()) return { code: 200, data: none }
      const reply = await post('list_logs', { password })
      if (isSuccess(reply)) return reply
      return { code: reply.code ?? 400, msg: replyText(reply, '获取失败'), data: none }
    },

    async hidePrompt(): Promise<ApiReply> {
      const days = state.promptHideDays || 7
      const reply = isLoggedIn() ? await post('hide_prompt', {}) : success(`已改为 ${days} 天内不再提示`)
      if (!isSuccess(reply)) return reply
      stateUpdater.saveRecord({ promptHideUntil: Date.now() + days * dayLength })
      state.showPrompt = false
      return logIfSuccess(reply, 'prompt_hide', '不再提示')
    },

    async showPromptAgain(): Promise<ApiReply> {
      const reply = isLoggedIn() ? await post('show_prompt_again', {}) : success('')
      stateUpdater.saveRecord({ promptHideUntil: 0 })
      state.showPrompt = true
      return isSuccess(reply) ? reply : success('')
    },

    /**
     * Called from the menu of the profile page. Offers to turn youth mode on, or opens the guardian's settings if it
     * is on.
     */
    openEnablePanel() {
      if (state.on) return Object.assign(state, { guardianPanel: 'auth', showGuardian: true })
      mergeModeRecord({ promptHideUntil: 0 })
      if (isLoggedIn()) void post('show_prompt_again', {})
      return Object.assign(state, {
        loaded: true,
        showGuardian: false,
        showPrompt: true,
        showExit: false,
      })
    },

    openResetPanel() {
      Object.assign(state, { guardianPanel: 'reset', showExit: false, showGuardian: true })
    },

    checkEnv: () => mode.send('GET', 'check_env'),
  }
}
