import { showAlert } from '@/shell/dialogs'

/** Shows what the service finds wrong in a text. False when the failure is another one. */
export function reportViolation(failure: any, written = ''): boolean {
  const violation = failure?.data?.violation
  if (!violation) return false
  const { text, reason, suggestion } = violation
  const parts = [
    ['当前文本：', text || written],
    ['违规原因：', reason || '内容未通过审核'],
    ...(suggestion ? [['建议修改：', suggestion]] : []),
  ]
  void showAlert(parts.map((part) => part.join('\n')).join('\n\n'), {
    title: '气泡文本审核未通过',
    closesOnOutsideTap: true,
  })
  return true
}
