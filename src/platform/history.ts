import { formatAddress } from './address'
import { pressBack } from './back'
import { onStackChange, topPage } from './pages'

/**
 * The page stack lives in memory. The browser's history only has to turn its Back into a press of ours, so it
 * holds two entries: the one the app started on and a guard above it. Back lands on the lower one, which asks the
 * app and then steps forward onto the guard again, or leaves.
 */
type Mark = 'start' | 'guard'
const mark = (): Mark | undefined => history.state?.quillmere
const place = (at: Mark, address = location.hash) => history.replaceState({ quillmere: at }, '', address)

const stepTime = 300
let arrive: (() => void) | undefined

/** A step of our own through the history. A fast second press can swallow it, so it is not waited for for ever. */
function step(delta: number, then: () => void) {
  const timer = setTimeout(() => arrive?.(), stepTime)
  arrive = () => {
    clearTimeout(timer)
    arrive = undefined
    then()
  }
  history.go(delta)
}

function returnToGuard(tries = 3) {
  step(1, () => {
    if (mark() === 'start' && tries > 1) returnToGuard(tries - 1)
    else writeAddress()
  })
}

function writeAddress() {
  const top = topPage()
  if (!top || arrive) return
  document.title = top.entry.title
  try {
    place(mark() ?? 'start', `#${formatAddress(top.entry.path, top.query)}`)
  } catch {
    // Some browsers refuse more than a hundred changes in half a minute.
  }
}

/** Browsers skip entries that were made without a tap, so every tap makes sure of the guard. */
function guard() {
  if (mark() === 'guard' || arrive) return
  history.pushState({ quillmere: 'guard' }, '', location.href)
}

/** An address typed into the browser, or a link to one, opens from the entry it was typed over. */
function openTyped(openAddress: (address: string) => void) {
  const { hash } = location
  step(-1, () => {
    if (hash.startsWith('#/')) openAddress(hash)
    else writeAddress()
  })
}

export function followHistory(openAddress: (address: string) => void) {
  let before = mark() ?? 'start'
  place(before)
  onStackChange(writeAddress)
  addEventListener('click', guard, true)
  addEventListener('popstate', () => {
    const now = mark()
    const wentForward = before === 'start' && now === 'guard'
    before = now ?? before
    if (arrive) arrive()
    else if (!now) openTyped(openAddress)
    else if (wentForward) writeAddress()
    else if (!pressBack()) history.go(now === 'start' ? -1 : -2)
    else if (now === 'start') returnToGuard()
    else writeAddress()
  })
  writeAddress()
}
