import { showModal, showToast } from '@/platform/dialogs'
import { showAlert } from '@/shell/dialogs'

/** The workspace's own words on the platform's dialogs. */
export const showPageAlert = (text: string) => showAlert(text, { confirmText: '确定' })

export const askNoticeConfirm = async (title: string, content: string, confirmText = '确定') =>
  (await showModal({ title, content, confirmText })).confirm

export async function showPageConfirm(
  title: string,
  content: string,
  confirmText: string | undefined,
  action: () => unknown,
) {
  if (await askNoticeConfirm(title, content, confirmText)) await action()
}

const icons = { success: 'success', error: 'error', info: 'none' } as const
export const showPageToast = (title: string, kind: keyof typeof icons = 'success', duration = 2000) =>
  showToast({ title, icon: icons[kind], duration })

/** For the doors of areas that are still being built. */
export const showUnbuilt = () => showToast('此功能正在建设中')
