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
    // The device is too full to store the list. This work then counts as opened long ago, so its replaced texts are
    // among the first to be deleted when space is needed.
  }
}
