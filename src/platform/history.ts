import { formatAddress } from './address'
import { pressBack } from './back'
import { onStackChange, pageStack, topPage } from './pages'

/**
 * The page stack lives in memory. The browser's history only has to turn its Back into a press of ours, so it
 * holds two entries: the one the app started on and a guard above it. Back lands on the lower one, which asks the
 * app and then steps forward onto the guard again, or leaves.
 */
type Mark = 'start' | 'guard'
const mark = (): Mark | undefined => history.state?.quillmere

let steppingForward = false

function writeAddress() {
  const top = topPage()
  if (!top || steppingForward) return
  document.title = top.entry.title
  history.replaceState({ quillmere: mark() ?? 'start' }, '', `#${formatAddress(top.entry.path, top.query)}`)
}

/** Browsers skip entries that were made without a tap, so the guard waits for the first one. */
export function guardBack() {
  if (mark() === 'guard' || steppingForward || navigator.userActivation?.hasBeenActive === false) return
  history.pushState({ quillmere: 'guard' }, '', location.href)
}

export function followHistory(openAddress: (address: string) => void) {
  history.replaceState({ quillmere: mark() ?? 'start' }, '')
  onStackChange(() => {
    if (pageStack.length > 1 || topPage()?.entry.tab !== 0) guardBack()
    writeAddress()
  })
  addEventListener('popstate', () => {
    if (mark() === 'guard') {
      steppingForward = false
      writeAddress()
    } else if (mark() === 'start') {
      if (pressBack()) {
        steppingForward = true
        history.forward()
      } else history.back()
    } else {
      openAddress(location.hash)
    }
  })
  writeAddress()
}
