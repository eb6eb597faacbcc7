import { showToast } from '@/platform/dialogs'
import { containsSensitiveText } from '@/shell/text-checks'

export type Check = [isWrong: boolean, text: string]

/** Says what is wrong first, if anything; true when the author may go on. */
export function passes(checks: Check[]) {
  const wrong = checks.find(([isWrong]) => isWrong)
  if (wrong) showToast(wrong[1])
  return !wrong
}

export const isClean = (what: string, text: unknown): Check => [
  containsSensitiveText(text),
  `${what}包含敏感词汇，请重新输入`,
]
