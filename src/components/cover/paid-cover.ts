import { showConfirm } from '@/shell/dialogs'

/** The question before a cover that costs words; it names what the new one takes the place of. */
export const priceOfCover = (making: string, former: unknown) =>
  `${making}封面将消耗10000字包${former ? '，并替换已生成的封面' : ''}，确定继续吗？`

export const confirmPaidCoverRemoval = () =>
  showConfirm('这张封面是付费生成的，移除后无法找回，确定移除吗？', { confirmText: '移除' })
