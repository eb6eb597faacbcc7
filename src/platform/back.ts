import { reportLater } from './callbacks'
import { goBackOrHome, pageStack, topPage } from './pages'

type BackHandler = () => boolean | void
const layers = new Set<BackHandler>()

/** For what lies above the pages (dialogs): asked before any page, newest first. */
export function addBackLayer(handler: BackHandler) {
  layers.add(handler)
  return () => void layers.delete(handler)
}

function consumes(handler: BackHandler) {
  try {
    return handler() === true
  } catch (error) {
    reportLater(error)
    return false
  }
}
const consumed = (handlers: Set<BackHandler>) => [...handlers].reverse().some(consumes)

/** One press of Back, from the browser, the phone's key or a test. False when it should leave the app. */
export function pressBack(): boolean {
  const top = topPage()
  if (consumed(layers) || (top && consumed(top.hooks.back))) return true
  const isLast = pageStack.length < 2 && top?.entry.tab !== undefined
  if (!top || isLast) return false
  void goBackOrHome()
  return true
}
