import 'vant/es/image-preview/style'
import { handleDialogKey } from './focus'
import './picture-preview.css'

export { showImagePreview } from 'vant/es/image-preview/function-call'

/**
 * Moves the focus to the opened preview, and gives names to its elements, which have none: screen readers would not say
 * what has opened, nor which button closes it.
 */
export function introducePreview() {
  const preview = document.querySelector<HTMLElement>('.van-image-preview')
  if (!preview) return
  preview.setAttribute('aria-label', '查看图片')
  preview.setAttribute('aria-modal', 'true')
  preview.querySelector('.van-image-preview__close-icon')?.setAttribute('aria-label', '关闭')
  // The pictures have no descriptions, so screen readers would read their file names.
  preview.querySelector('.van-swipe')?.setAttribute('aria-hidden', 'true')
  preview.onkeydown = handleDialogKey
  preview.focus()
}
