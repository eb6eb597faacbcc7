import { reactive, ref } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyText } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { minorMode } from '@/shell/youth-mode/youth-mode'
import { minorModeState as state } from '@/shell/youth-mode/state'
import { guardianFailureText } from '../guardian-failure-text'

/**
 * The settings and actions of the guardian panel, such as adding time. `password` returns the guardian's password,
 * which most of the requests contain. Only one request runs at a time.
 */
export function useSettings(password: () => string) {
  const editedSettings = reactive({
    limit: state.dailyLimit,
    curfew: state.curfewEnabled,
    ageBand: state.ageBand || 12,
  })
  /**
   * Whether the guardian has chosen a new daily limit in this panel. If not, the settings are saved with the limit
   * from `state`, which the service may have changed since the panel was opened.
   */
  let isLimitChosen = false
  const problem = ref('')
  const successMessage = ref('')
  /** The name of the request that is running, such as `save`. Empty if there is none. */
  const runningAction = ref('')
  const isOpen = useStillWanted(() => state.showGuardian)

  async function runAction(
    name: string,
    run: () => Promise<ApiReply>,
    successText: string | ((reply: ApiReply) => string),
    failureText: string,
  ) {
    if (runningAction.value) return false
    problem.value = successMessage.value = ''
    runningAction.value = name
    const reply = await run()
    runningAction.value = ''
    if (isSuccess(reply))
      successMessage.value = typeof successText === 'string' ? successText : successText(reply)
    else problem.value = guardianFailureText(reply, failureText)
    if (!isOpen()) minorMode.toast(problem.value || successMessage.value)
    return isSuccess(reply)
  }

  const sendSettings = (curfew: boolean) =>
    minorMode.updateSettings(password(), {
      daily_limit: isLimitChosen ? editedSettings.limit : state.dailyLimit,
      curfew: Number(curfew),
      age_band: editedSettings.ageBand,
    })

  return {
    editedSettings,
    chooseLimit(minutes: number) {
      editedSettings.limit = minutes
      isLimitChosen = true
    },
    problem,
    successMessage,
    runningAction,
    save: () => runAction('save', () => sendSettings(editedSettings.curfew), '设置已保存', '保存失败'),
    addTime: () =>
      runAction('time', () => minorMode.grantExtraTime(password(), 15), '已追加 15 分钟', '追加失败'),
    async liftCurfew() {
      if (await runAction('curfew', () => sendSettings(false), '已解除当前宵禁限制', '操作失败'))
        editedSettings.curfew = false
    },
    changePassword: (oldPassword: string, newPassword: string, repeatedPassword: string) =>
      runAction(
        'password',
        () => minorMode.changePassword(oldPassword, newPassword, repeatedPassword),
        (reply) => replyText(reply, '密码已更新'),
        '修改失败',
      ),
    showPromptAgain: () => runAction('prompt', minorMode.showPromptAgain, '已恢复启动提示', '操作失败'),
  }
}
