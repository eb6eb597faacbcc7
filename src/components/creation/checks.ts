import { showToast } from '@/platform/dialogs'
import { containsSensitiveText } from '@/shell/text-checks'
import type { CreationForm } from './creation-form'

export type Check = [isWrong: boolean, text: string]

export function checkOrToast(checks: Check[]) {
  const failedCheck = checks.find(([isWrong]) => isWrong)
  if (failedCheck) showToast(failedCheck[1])
  return !failedCheck
}

export const sensitiveTextCheck = (label: string, text: unknown): Check => [
  containsSensitiveText(text),
  `${label}包含敏感词汇，请重新输入`,
]

export const namingChecks = ({
  title,
  author_name,
}: Pick<CreationForm, 'title' | 'author_name'>): Check[] => [
  [!title.trim(), '请输入小说名称'],
  sensitiveTextCheck('小说名称', title),
  [!author_name.trim(), '请输入作者名称'],
  sensitiveTextCheck('作者名称', author_name),
]
