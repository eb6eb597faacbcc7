/**
 * Synchronous key-value storage. Values are stored as plain JSON text, because the writing community reads some of
 * the same keys. On phones, each value is also copied to the system's preferences, which remain if the data of the
 * web view is cleared.
 */
import type { PreferencesPlugin } from '@capacitor/preferences'
import { parseJson } from './json'
import { appBridge } from './app-bridge'
import { storeText } from './storage-space'
import { hasPhonePlugins } from './runtime'

const loadPreferencesPlugin = () => import('@capacitor/preferences')
/**
 * The values are copied to the phone's preferences one after the other, so that the last value of a key is the one
 * that stays.
 */
let pendingWrites = Promise.resolve<unknown>(undefined)
const queueCopy = (write: (store: PreferencesPlugin) => Promise<unknown>) => {
  if (hasPhonePlugins)
    pendingWrites = pendingWrites
      .then(async () => write((await loadPreferencesPlugin()).Preferences))
      .catch(console.error)
}

/** Copies a stored value to the phone's preferences. `text` is null if the value was removed. */
export const copyToPreferences = (key: string, text: string | null) =>
  queueCopy((store) => (text === null ? store.remove({ key }) : store.set({ key, value: text })))

/** Returns an empty text if nothing is stored under the key. */
export function getStorage<T = any>(key: string): T | '' {
  return parseJson(localStorage.getItem(key) ?? '')
}

/** Throws an error if the device is full and deleting less important data does not make enough room. */
export const setStorage = (key: string, value: unknown) =>
  void setStoredText(key, JSON.stringify(value ?? ''))

/**
 * Like `setStorage`, for callers that already have the value as JSON text. Creating this text takes a while for a
 * whole story, so it is not created twice.
 *
 * Returns the text that was stored: on a full device, parts of it may have been left out.
 */
export function setStoredText(key: string, text: string): string {
  const storedTexts = storeText(key, text)
  storedTexts.forEach((stored, name) => (appBridge.keepCopy ?? copyToPreferences)(name, stored))
  return storedTexts.get(key)!
}

export function removeStorage(key: string) {
  localStorage.removeItem(key)
  ;(appBridge.keepCopy ?? copyToPreferences)(key, null)
}

/** Returns a value that another page has stored for this one, and removes it. */
export function takeStorageOnce<T = any>(key: string): T | '' {
  const value = getStorage<T>(key)
  if (value !== '' && value !== null) removeStorage(key)
  return value
}

export const storageKeys = () => Object.keys(localStorage)

/**
 * Restores all values from their copies in the phone's preferences if the data of the web view was cleared. Call this
 * before the first page opens. If the web view still has data, nothing is restored, because the copies may be older.
 */
export async function restoreStorage() {
  if (!hasPhonePlugins || localStorage.length) return
  const { Preferences: store } = await loadPreferencesPlugin()
  for (const key of (await store.keys()).keys) {
    const { value } = await store.get({ key })
    if (value !== null) localStorage.setItem(key, value)
  }
}
