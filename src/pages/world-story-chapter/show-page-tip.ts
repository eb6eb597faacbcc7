import { showAlert } from '@/shell/dialogs'

/** Says why nothing happens; a tap anywhere closes it. */
export const showPageTip = (text: string) => void showAlert(text, { closesOnOutsideTap: true })
