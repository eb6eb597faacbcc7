import { showModal } from '@/platform/dialogs'

/** Shows a message with the title and button that are usual on the novel page. A tap outside closes it. */
export const showPageAlert = (content: string) =>
  showModal({ title: '提示', content, showCancel: false, confirmText: '确定', closesOnOutsideTap: true })

export const showPageConfirm = async (title: string, content: string, confirmText = '确定') =>
  (await showModal({ title, content, confirmText, closesOnOutsideTap: true })).confirm

export async function runIfConfirmed(question: {
  title: string
  content: string
  confirmText?: string
  onConfirm: () => unknown
}) {
  const { title, content, confirmText, onConfirm } = question
  if (await showPageConfirm(title, content, confirmText)) await onConfirm()
}
