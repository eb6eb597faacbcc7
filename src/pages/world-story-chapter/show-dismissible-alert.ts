import { showAlert } from '@/shell/dialogs'

/** Tells the user why a tap has no effect. Another tap anywhere closes the message. */
export const showDismissibleAlert = (text: string) => void showAlert(text, { closesOnOutsideTap: true })
