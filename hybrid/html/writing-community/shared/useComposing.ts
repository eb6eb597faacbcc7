import { onShow } from '@/platform/page-hooks'
import { openComposer, type Kind } from '../routes'

/** Opens the composer above a list, which is loaded again once its reader is back: they may have posted something. */
export function useComposing(kind: Kind, reload: () => unknown) {
  let isComposing = false
  onShow(() => {
    if (isComposing) void reload()
    isComposing = false
  })
  return () => {
    isComposing = true
    openComposer(kind)
  }
}
