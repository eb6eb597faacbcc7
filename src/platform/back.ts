import { throwLater } from './callbacks'
import { goBackOrHome, pageStack, topPage } from './pages'

type BackHandler = () => boolean | void
const dialogHandlers = new Set<BackHandler>()

/**
 * Lets a dialog above the pages handle Back. `handler` returns true if it has handled the press. The newest handler
 * is called first, and the page last. Returns a function that removes the handler.
 */
export function addBackHandler(handler: BackHandler) {
  dialogHandlers.add(handler)
  return () => void dialogHandlers.delete(handler)
}

function runHandler(handler: BackHandler) {
  try {
    return handler() === true
  } catch (error) {
    throwLater(error)
    return false
  }
}
const runHandlers = (handlers: Set<BackHandler>) => [...handlers].reverse().some(runHandler)

/**
 * Handles one press of Back, from the browser or the phone's key. Returns false if there is nothing left to close and
 * the app should be left.
 */
export function pressBack(): boolean {
  const top = topPage()
  if (runHandlers(dialogHandlers) || (top && runHandlers(top.hooks.back))) return true
  const isLast = pageStack.length < 2 && top?.entry.tabIndex !== undefined
  if (!top || isLast) return false
  void goBackOrHome()
  return true
}
