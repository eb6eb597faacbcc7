import { showAlert } from '@/shell/dialogs'

/** If the service has rejected a text because of its content, shows the reason and returns true. */
export function reportViolation(failure: any, typedText = ''): boolean {
  const violation = failure?.data?.violation
  if (!violation) return false
  const { text, reason, suggestion } = violation
  const parts = [
    ['当前文本：', text || typedText],
    ['违规原因：', reason || '内容未通过审核'],
    ...(suggestion ? [['建议修改：', suggestion]] : []),
  ]
  void showAlert(parts.map((part) => part.join('\n')).join('\n\n'), {
    title: '气泡文本审核未通过',
    closesOnOutsideTap: true,
  })
  return true
}
