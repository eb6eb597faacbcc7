import { unsavedBackupKey } from '@/composables/useUnsavedBackup'
import { openedTextsKey, withoutReplacedTexts } from '@/platform/storage-space'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

const mostTexts = 100

/**
 * The texts that were replaced in a work opened long ago give way when another one opens, also before the device is full.
 * Unsaved ones stay.
 */
export function makeRoom(kind: string, id: string) {
  const key = unsavedBackupKey(kind, id)
  const keys = [...(getStorage<string[]>(openedTextsKey) || []).filter((other) => other !== key), key]
  for (const old of keys.splice(0, keys.length - mostTexts)) {
    const rest = withoutReplacedTexts(getStorage(old) || {})
    if (rest) setStorage(old, rest)
    else removeStorage(old)
  }
  try {
    setStorage(openedTextsKey, keys)
  } catch {
    // Without room for the list the work counts as opened long ago.
  }
}
