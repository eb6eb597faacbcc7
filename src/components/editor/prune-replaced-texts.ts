import { unsavedBackupKey } from '@/composables/useUnsavedBackup'
import { openedTextsKey, withoutReplacedTexts } from '@/platform/storage-space'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

const maxTexts = 100

/**
 * Call this when the user opens a work. Deletes the replaced texts of all works except the last 100 that were opened.
 * Unsaved texts are kept.
 */
export function pruneReplacedTexts(kind: string, id: string) {
  const key = unsavedBackupKey(kind, id)
  const keys = [...(getStorage<string[]>(openedTextsKey) || []).filter((other) => other !== key), key]
  for (const oldKey of keys.splice(0, keys.length - maxTexts)) {
    const rest = withoutReplacedTexts(getStorage(oldKey) || {})
    if (rest) setStorage(oldKey, rest)
    else removeStorage(oldKey)
  }
  try {
    setStorage(openedTextsKey, keys)
  } catch {
    // If the device is too full for the list, this work counts as opened long ago.
  }
}
