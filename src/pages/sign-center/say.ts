import { showToast } from '@/platform/dialogs'

export const say = (title: string) => showToast({ title, duration: 3000 })
