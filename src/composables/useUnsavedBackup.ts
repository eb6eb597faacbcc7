import { tryOnScopeDispose, useDebounceFn } from '@vueuse/core'
import { watch } from 'vue'
import { isRecord } from '@/platform/json'
import { onHide } from '@/platform/page-hooks'
import { getStorage, removeStorage, setStoredText } from '@/platform/storage'
import { readUser } from '@/shell/session'

/**
 * Stores unsaved work on the device, since the phone may close the app, and a purchase or a login may close the page. The
 * backup belongs to the user who opened the page, even if another user signs in later.
 *
 *     const backup = useUnsavedBackup('outline_draft', novelId, () => (isWritten.value ? form : null))
 *
 * `getUnsaved` returns null if there is nothing to lose. Nothing is stored before `start`, so that the page can first
 * `read` the old backup and offer to restore it.
 */
export function useUnsavedBackup<T>(kind: string, id: string, getUnsaved: () => T | null) {
  const backup = createUnsavedBackup(kind, id, getUnsaved)
  onHide(backup.store)
  return backup
}

/** The storage key of a backup. Each user has their own. */
export const unsavedBackupKey = (kind: string, id: string) => `${kind}:${readUser()?.id ?? ''}:${id}`

/**
 * Completes data that an earlier version of the app has stored. Fields that did not exist in that version get their
 * values from `defaults`, in nested records too.
 */
export function fillMissingFields<T extends object>(defaults: T, stored: Partial<T> | null): T {
  const fields = Object.entries(stored ?? {}).map(([name, value]) => {
    const defaultValue = defaults[name as keyof T]
    return [
      name,
      isRecord(defaultValue) && isRecord(value) ? fillMissingFields<object>(defaultValue, value) : value,
    ]
  })
  return { ...defaults, ...Object.fromEntries(fields) }
}

/**
 * Like `useUnsavedBackup`, for data that is kept after its page was closed, such as a wizard. Call `store` yourself
 * when the page is hidden.
 */
export function createUnsavedBackup<T>(kind: string, id: string, getUnsaved: () => T | null) {
  const key = unsavedBackupKey(kind, id)
  let isStarted = false
  const nothing = JSON.stringify('')
  /** The backup as this page has last read or written it. Another browser tab may have changed it since. */
  let lastStored = nothing

  function write(unsaved: T | null) {
    const text = JSON.stringify(unsaved ?? '')
    // Do not write an unchanged text again: if another browser tab has deleted the backup, it must stay deleted.
    if (text === lastStored) return
    // If another browser tab has stored its own unsaved work in the backup, a save in this tab must not delete it.
    if (unsaved === null && isChangedElsewhere()) return
    try {
      if (unsaved === null) removeStorage(key)
      lastStored = unsaved === null ? nothing : setStoredText(key, text)
    } catch {
      // If the device is full, there is no backup.
    }
  }

  /** Whether another page or browser tab has changed or deleted the backup. */
  const isChangedElsewhere = () => JSON.stringify(getStorage(key)) !== lastStored

  function store() {
    if (isStarted) write(getUnsaved())
  }
  // The backup is stored for the last time when the page closes. A text that AI finishes after that needs no backup,
  // because the user finds it in the history.
  let isClosed = false
  tryOnScopeDispose(() => {
    store()
    isClosed = true
  })
  const storeWhileOpen = () => void (isClosed || store())
  watch(getUnsaved, useDebounceFn(storeWhileOpen, 1000, { maxWait: 5000 }), { deep: true })

  return {
    /** Stores changes at once. Otherwise they are stored when the user pauses for a second, or after five seconds. */
    store,
    read(): T | null {
      const stored = getStorage<T>(key)
      lastStored = JSON.stringify(stored)
      return stored === '' ? null : stored
    },
    isChangedElsewhere,
    start: () => void (isStarted = true),
    /**
     * Stops storing changes and deletes the backup. To keep a part of it, such as older texts, pass this part as
     * `rest`.
     */
    discard(rest: T | null = null) {
      isStarted = false
      write(rest)
    },
  }
}
