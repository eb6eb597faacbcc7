import { showModal } from '@/platform/dialogs'

/** Shows a message with the title and button that are usual on the novel page. A tap outside closes it. */
export const showPageAlert = (content: string) =>
  showModal({ title: '提示', content, showCancel: false, confirmText: '确定', closesOnOutsideTap: true })

export const askNoticeConfirm = async (title: string, content: string, confirmText = '确定') =>
  (await showModal({ title, content, confirmText, closesOnOutsideTap: true })).confirm

/** Asks the user to confirm an action of the novel page, and runs it if they do. */
export async function showActionConfirm(question: {
  title: string
  content: string
  confirmText?: string
  onConfirm: () => unknown
}) {
  const { title, content, confirmText, onConfirm } = question
  if (await askNoticeConfirm(title, content, confirmText)) await onConfirm()
}

export const showPageConfirm = (
  title: string,
  content: string,
  confirmText: string | undefined,
  onConfirm: () => unknown,
) => showActionConfirm({ title, content, confirmText, onConfirm })
