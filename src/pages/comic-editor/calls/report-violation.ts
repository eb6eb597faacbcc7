import { showAlert } from '@/shell/dialogs'

/**
 * If the service has rejected a text because of its content, shows the reason and returns true. `defaultAdvice` is
 * shown if the service does not suggest another text.
 */
export function reportViolation(failure: any, typedText = '', defaultAdvice = ''): boolean {
  const violation = failure?.data?.violation
  if (!violation) return false
  const { text, reason, suggestion } = violation
  const advice = suggestion || defaultAdvice
  const parts = [
    ['当前文本：', text || typedText],
    ['违规原因：', reason || '内容未通过审核'],
    ...(advice ? [['建议修改：', advice]] : []),
  ]
  void showAlert(parts.map((part) => part.join('\n')).join('\n\n'), {
    title: '气泡文本审核未通过',
    closesOnOutsideTap: true,
  })
  return true
}
