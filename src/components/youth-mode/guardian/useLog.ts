import { ref } from 'vue'
import { isSuccess, rowsOrEmpty } from '@/api/replies'
import { minorMode } from '@/shell/youth-mode/youth-mode'
import { guardianFailureText } from '../guardian-failure-text'

export interface LogEntry {
  action: string
  detail?: string
  time_text?: string
}

const actionLabels: Record<string, string> = {
  enable: '开启未成年人模式',
  disable: '退出未成年人模式',
  change_pwd: '修改密码',
  reset_pwd: '重置密码',
  send_reset_code: '发送重置验证码',
  prompt_hide: '不再提示',
  limit_hit: '时长已达上限',
  curfew_hit: '宵禁时段拦截',
  block_hit: '越界访问被拦截',
  guardian_extend: '监护人追加时长',
  update_settings: '监护人调整设置',
  pwd_fail: '密码输入错误',
}
export const entryText = ({ action, detail }: LogEntry) =>
  [actionLabels[action] ?? action, detail].filter(Boolean).join('：')

/** Loads the history of youth mode, such as wrong passwords, changed settings and blocked pages. */
export function useLog(password: () => string) {
  const entries = ref<LogEntry[]>([])
  const problem = ref('')
  const loading = ref(false)

  async function load() {
    if (loading.value) return
    problem.value = ''
    loading.value = true
    const reply = await minorMode.listLogs(password())
    loading.value = false
    if (isSuccess(reply)) entries.value = rowsOrEmpty(reply.data)
    else problem.value = guardianFailureText(reply, '获取记录失败')
  }

  return { entries, problem, loading, load }
}
