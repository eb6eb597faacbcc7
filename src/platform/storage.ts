/**
 * Synchronous key-value storage. Each value is kept as its plain JSON text, because the writing community reads
 * some of the same keys. On phones a copy goes to the system's preferences, which outlive a cleared web view.
 */
import type { PreferencesPlugin } from '@capacitor/preferences'
import { parseJson } from './json'
import { appBridge } from './app-bridge'
import { putText } from './storage-space'
import { native } from './runtime'

const preferences = () => import('@capacitor/preferences')
/** One after the other, so that the last write of a key is the one that stays. */
let writes = Promise.resolve<unknown>(undefined)
const copy = (write: (store: PreferencesPlugin) => Promise<unknown>) => {
  if (native) writes = writes.then(async () => write((await preferences()).Preferences)).catch(console.error)
}

/** Null for a key that has gone. */
export const keepCopy = (key: string, text: string | null) =>
  copy((store) => (text === null ? store.remove({ key }) : store.set({ key, value: text })))

/** An absent key reads as the empty text. */
export function getStorage<T = any>(key: string): T | '' {
  return parseJson(localStorage.getItem(key) ?? '')
}

/** Throws when the device has no room left, and nothing may give way. */
export const setStorage = (key: string, value: unknown) =>
  void setStoredText(key, JSON.stringify(value ?? ''))

/**
 * The same for whoever has its JSON text already: of a whole story it takes a while. Returns the text that is kept, which
 * on a full device may hold less.
 */
export function setStoredText(key: string, text: string): string {
  const changed = putText(key, text)
  changed.forEach((stored, name) => (appBridge.keepCopy ?? keepCopy)(name, stored))
  return changed.get(key)!
}

export function removeStorage(key: string) {
  localStorage.removeItem(key)
  ;(appBridge.keepCopy ?? keepCopy)(key, null)
}

/** Reads what another page has left for this one, and removes it. */
export function takeStorageOnce<T = any>(key: string): T | '' {
  const value = getStorage<T>(key)
  if (value !== '' && value !== null) removeStorage(key)
  return value
}

export const storageKeys = () => Object.keys(localStorage)

/**
 * Before the first page: brings back what the phone kept, if the web view was cleared. What the web view still has is
 * never older than the copy.
 */
export async function restoreStorage() {
  if (!native || localStorage.length) return
  const { Preferences: store } = await preferences()
  for (const key of (await store.keys()).keys) {
    const { value } = await store.get({ key })
    if (value !== null) localStorage.setItem(key, value)
  }
}
