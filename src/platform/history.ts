import { formatAddress } from './address'
import { pressBack } from './back'
import { onStackChange, topPage } from './pages'

/**
 * Makes the browser's Back button close dialogs and pages of the app.
 *
 * The browser's history has only two entries: the one on which the app started, and a "guard" above it. When the user
 * presses Back, the browser goes from the guard to the lower entry. The app then closes a dialog or a page, and
 * returns to the guard. If nothing is left to close, the user leaves the app.
 */
type Mark = 'start' | 'guard'
const currentMark = (): Mark | undefined => history.state?.quillmere
const writeEntry = (at: Mark, address = location.hash) => history.replaceState({ quillmere: at }, '', address)

const moveTimeoutMs = 300
let finishMove: (() => void) | undefined

/**
 * Moves through the history by `delta` entries. Calls `then` when the browser reports the move, or after 300 ms: if
 * the user presses Back twice quickly, the browser may drop the move and report nothing.
 */
function moveInHistory(delta: number, then: () => void) {
  const timer = setTimeout(() => finishMove?.(), moveTimeoutMs)
  finishMove = () => {
    clearTimeout(timer)
    finishMove = undefined
    then()
  }
  history.go(delta)
}

function returnToGuard(tries = 3) {
  moveInHistory(1, () => {
    if (currentMark() === 'start' && tries > 1) returnToGuard(tries - 1)
    else writeAddress()
  })
}

function writeAddress() {
  const top = topPage()
  if (!top || finishMove) return
  document.title = top.entry.title
  try {
    writeEntry(currentMark() ?? 'start', `#${formatAddress(top.entry.path, top.query)}`)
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
  if (currentMark() === 'guard' || finishMove) return
  history.pushState({ quillmere: 'guard' }, '', location.href)
}

/**
 * Called when the user has typed an address into the browser or tapped a link. The browser has added a history entry
 * for this address. The app first goes back to its own entry, because it can only handle Back from there.
 */
function openTypedAddress(openAddress: (address: string) => void) {
  const { hash } = location
  moveInHistory(-1, () => {
    if (hash.startsWith('#/')) openAddress(hash)
    else writeAddress()
  })
}

/**
 * Makes Back close dialogs and pages of the app, and shows the address of the top page in the browser. `openAddress`
 * opens the page of a typed address.
 */
export function connectBrowserHistory(openAddress: (address: string) => void) {
  let lastMark = currentMark() ?? 'start'
  writeEntry(lastMark)
  onStackChange(writeAddress)
  addEventListener('click', addGuard, true)
  addEventListener('popstate', () => {
    const newMark = currentMark()
    const wentForward = lastMark === 'start' && newMark === 'guard'
    lastMark = newMark ?? lastMark
    if (finishMove) finishMove()
    else if (!newMark) openTypedAddress(openAddress)
    else if (wentForward) writeAddress()
    else if (!pressBack()) history.go(newMark === 'start' ? -1 : -2)
    else if (newMark === 'start') returnToGuard()
    else writeAddress()
  })
  writeAddress()
}
