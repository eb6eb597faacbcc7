import { showAlert } from '@/shell/dialogs'

/** Shows a message, such as the reason why a button has no effect. The user can also close it with a tap outside. */
export const showPageTip = (text: string) => void showAlert(text, { closesOnOutsideTap: true })
