import { unsavedBackupKey } from '@/composables/useUnsavedBackup'
import { openedTextsKey, withoutReplacedTexts } from '@/platform/storage-space'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

const maxTexts = 100

/**
 * Frees space on the device. Call this when the user opens a work.
 *
 * When a generated or restored text replaces the text in an editor, the old text is stored on the device, so that the
 * user can get it back. Such old texts are deleted for all works except the last 100 that were opened. Unsaved texts
 * are kept.
 */
export function pruneReplacedTexts(kind: string, id: string) {
  const key = unsavedBackupKey(kind, id)
  const keys = [...(getStorage<string[]>(openedTextsKey) || []).filter((other) => other !== key), key]
  for (const oldKey of keys.splice(0, keys.length - maxTexts)) {
    const unsavedPart = withoutReplacedTexts(getStorage(oldKey) || {})
    if (unsavedPart) setStorage(oldKey, unsavedPart)
    else removeStorage(oldKey)
  }
  try {
    setStorage(openedTextsKey, keys)
  } catch {
    // The device is too full to store the list, so this work may be missing from it. When space is needed later, the
    // replaced texts of works that are not in the list are deleted first.
  }
}
