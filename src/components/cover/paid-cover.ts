import { showConfirm } from '@/shell/dialogs'

/**
 * Returns the question that the user has to confirm before AI draws a cover for credits. It warns the user if the new
 * cover replaces an existing one.
 */
export const coverPriceQuestion = (action: string, previousCover: unknown) =>
  `${action}封面将消耗10000字包${previousCover ? '，并替换已生成的封面' : ''}，确定继续吗？`

export const confirmPaidCoverRemoval = () =>
  showConfirm('这张封面是付费生成的，移除后无法找回，确定移除吗？', { confirmText: '移除' })
