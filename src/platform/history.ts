import { formatAddress } from './address'
import { pressBack } from './back'
import { onStackChange, topPage } from './pages'

/**
 * Returns the position of the current entry in the browser's history: 0 for the entry on which the app started, 1 for
 * the next one. Only the address that the user has just typed has no position yet.
 */
const storedPosition = (): number | undefined => {
  const stored = history.state?.quillmere
  return typeof stored === 'number' ? stored : undefined
}
let position = 0
const writeEntry = (address = location.hash) => history.replaceState({ quillmere: position }, '', address)

const moveTimeoutMs = 300
let finishMove: (() => void) | undefined

/**
 * Goes from the lowest entry to the guard. If the user presses Back twice quickly, the browser may drop the move and
 * report nothing. So the app tries again after 300 ms.
 */
function returnToGuard(tries = 3) {
  const timer = setTimeout(() => finishMove?.(), moveTimeoutMs)
  finishMove = () => {
    clearTimeout(timer)
    finishMove = undefined
    if (position === 0 && tries > 1) returnToGuard(tries - 1)
    else writeAddress()
  }
  history.go(1)
}

function writeAddress() {
  const top = topPage()
  if (!top || finishMove) return
  document.title = top.entry.title
  try {
    writeEntry(`#${formatAddress(top.entry.path, top.query)}`)
  } catch {
    // Some browsers throw an error if the address changes more than a hundred times in half a minute. The address is
    // corrected when the next page opens or closes.
  }
}

/**
 * Adds a second entry to the browser's history if it is missing, so that Back leads to the first entry and not out of
 * the app. Called on each tap, because browsers skip entries that were added without a tap of the user.
 */
function addGuard() {
  if (position > 0 || finishMove) return
  position = 1
  history.pushState({ quillmere: position }, '', location.href)
}

/**
 * Called when the user has typed an address into the browser or tapped a link. The browser has added a history entry
 * for this address, which becomes another guard.
 */
function openTypedAddress(openAddress: (address: string) => void) {
  const { hash } = location
  position++
  writeEntry()
  if (hash.startsWith('#/')) openAddress(hash)
  else writeAddress()
}

/**
 * Makes the browser's Back button close dialogs and pages of the app, and shows the address of the top page in the
 * browser. `openAddress` opens the page of a typed address.
 *
 * The browser's history has an entry on which the app started, and a "guard" above it. When the user presses Back, the
 * browser goes from the guard to the lower entry. The app then closes a dialog or a page, and returns to the guard. If
 * nothing is left to close, the user leaves the app. Addresses that the user types into the browser add further guards.
 */
export function connectBrowserHistory(openAddress: (address: string) => void) {
  position = storedPosition() ?? 0
  writeEntry()
  onStackChange(writeAddress)
  addEventListener('click', addGuard, true)
  addEventListener('popstate', () => {
    const newPosition = storedPosition()
    if (newPosition === undefined) return openTypedAddress(openAddress)
    const wentBack = newPosition < position
    position = newPosition
    if (finishMove) finishMove()
    // The user has gone forward, or has entered the current address again.
    else if (!wentBack) writeAddress()
    else if (!pressBack()) {
      // Nothing is left to close, so leave the app through its lowest entry. If the app was opened in a new tab, there
      // is none before it. The page then stays visible with its address, and the next press of Back closes the tab.
      writeAddress()
      history.go(-position || -1)
    } else if (position === 0) returnToGuard()
    else writeAddress()
  })
  writeAddress()
}
