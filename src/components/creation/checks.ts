import { showToast } from '@/platform/dialogs'
import { containsSensitiveText } from '@/shell/text-checks'
import type { CreationForm } from './creation-form'

export type Check = [isWrong: boolean, text: string]

/** Says what is wrong first, if anything; true when the author may go on. */
export function runChecks(checks: Check[]) {
  const wrong = checks.find(([isWrong]) => isWrong)
  if (wrong) showToast(wrong[1])
  return !wrong
}

export const sensitiveTextCheck = (what: string, text: unknown): Check => [
  containsSensitiveText(text),
  `${what}包含敏感词汇，请重新输入`,
]

/** Of whoever writes a work, and of what it is called. */
export const namingChecks = ({
  title,
  author_name,
}: Pick<CreationForm, 'title' | 'author_name'>): Check[] => [
  [!title.trim(), '请输入小说名称'],
  sensitiveTextCheck('小说名称', title),
  [!author_name.trim(), '请输入作者名称'],
  sensitiveTextCheck('作者名称', author_name),
]
