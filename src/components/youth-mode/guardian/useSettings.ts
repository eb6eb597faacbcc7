import { reactive, ref } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyText } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { minorMode } from '@/shell/minor-mode'
import { minorModeState as state } from '@/shell/youth-mode/state'
import { refusalText } from '../refusal-text'

/** What a guardian sets, sent with the password that was accepted. One wish at a time. */
export function useSettings(password: () => string) {
  const edited = reactive({
    limit: state.dailyLimit,
    curfew: state.curfewEnabled,
    ageBand: state.ageBand || 12,
  })
  /** Left alone, the limit is sent as it is then: a guardian may have added time to it. */
  let choosesLimit = false
  const problem = ref('')
  const success = ref('')
  const busy = ref('')
  const isOpen = useStillWanted(() => state.showGuardian)

  async function wish(
    name: string,
    run: () => Promise<ApiReply>,
    done: string | ((reply: ApiReply) => string),
    failed: string,
  ) {
    if (busy.value) return false
    problem.value = success.value = ''
    busy.value = name
    const reply = await run()
    busy.value = ''
    if (isSuccess(reply)) success.value = typeof done === 'string' ? done : done(reply)
    else problem.value = refusalText(reply, failed)
    if (!isOpen()) minorMode.toast(problem.value || success.value)
    return isSuccess(reply)
  }

  const send = (curfew: boolean) =>
    minorMode.updateSettings(password(), {
      daily_limit: choosesLimit ? edited.limit : state.dailyLimit,
      curfew: Number(curfew),
      age_band: edited.ageBand,
    })

  return {
    edited,
    chooseLimit(minutes: number) {
      edited.limit = minutes
      choosesLimit = true
    },
    problem,
    success,
    busy,
    save: () => wish('save', () => send(edited.curfew), '设置已保存', '保存失败'),
    addTime: () => wish('time', () => minorMode.grantExtraTime(password(), 15), '已追加 15 分钟', '追加失败'),
    async liftCurfew() {
      if (await wish('curfew', () => send(false), '已解除当前宵禁限制', '操作失败')) edited.curfew = false
    },
    changePassword: (old: string, changed: string, confirm: string) =>
      wish(
        'password',
        () => minorMode.changePassword(old, changed, confirm),
        (reply) => replyText(reply, '密码已更新'),
        '修改失败',
      ),
    restorePrompt: () => wish('prompt', minorMode.showPromptAgain, '已恢复启动提示', '操作失败'),
  }
}
