import { showToast } from '@/platform/dialogs'

export const showLongToast = (title: string) => showToast({ title, duration: 3000 })
