import { showAlert } from '@/shell/dialogs'

/** Shows a message that a tap outside of it closes, for example why a button has no effect. */
export const showDismissibleAlert = (text: string) => void showAlert(text, { closesOnOutsideTap: true })
