import { useDebounceFn } from '@vueuse/core'
import { watch } from 'vue'
import { isRecord } from '@/platform/json'
import { onHide } from '@/platform/page-hooks'
import { getStorage, removeStorage, setStoredText } from '@/platform/storage'
import { readUser } from '@/shell/session'

/**
 * Keeps on the device what exists nowhere else: the phone may close the app, and a purchase or a new login the page. It
 * belongs to whoever opened the page, also when somebody else has signed in since.
 *
 *     const unsaved = useUnsaved('outline_draft', novelId, () => (isWritten.value ? form : null))
 *
 * `what` gives what to keep, or null when nothing would be lost. Nothing is written before `start`, so that a page can
 * first offer what `read` has found.
 */
export function useUnsaved<T>(kind: string, id: string, what: () => T | null) {
  const unsaved = keepUnsaved(kind, id, what)
  onHide(unsaved.keep)
  return unsaved
}

/** Where it is kept: each user has their own. */
export const unsavedKey = (kind: string, id: string) => `${kind}:${readUser()?.id ?? ''}:${id}`

/**
 * What was kept, perhaps by an earlier version: fields that it lacks, at any depth, are as in `empty`. All that was kept
 * stays as it is.
 */
export function completed<T extends object>(empty: T, kept: Partial<T> | null): T {
  const inner = Object.entries(kept ?? {}).map(([name, value]) => {
    const part = empty[name as keyof T]
    return [name, isRecord(part) && isRecord(value) ? completed<object>(part, value) : value]
  })
  return { ...empty, ...Object.fromEntries(inner) }
}

/** The same for what outlives its page. */
export function keepUnsaved<T>(kind: string, id: string, what: () => T | null) {
  const key = unsavedKey(kind, id)
  let isWriting = false
  const nothing = JSON.stringify('')
  /** As this page has left or found it: another window may keep its own under the same key. */
  let known = nothing

  function write(unsaved: T | null) {
    const text = JSON.stringify(unsaved ?? '')
    // Another window may have sent it since.
    if (text === known) return
    // What another page or window has left is not saved by a save in this one.
    if (unsaved === null && isOvertaken()) return
    try {
      if (unsaved === null) removeStorage(key)
      known = unsaved === null ? nothing : setStoredText(key, text)
    } catch {
      // A device without room keeps nothing; the page itself is not touched.
    }
  }

  /** Another page or window has kept or removed something since. */
  const isOvertaken = () => JSON.stringify(getStorage(key)) !== known

  const keep = () => void (isWriting && write(what()))
  watch(what, useDebounceFn(keep, 1000, { maxWait: 5000 }), { deep: true })

  return {
    /** Now, not in a second. */
    keep,
    read(): T | null {
      const found = getStorage<T>(key)
      known = JSON.stringify(found)
      return found === '' ? null : found
    },
    isOvertaken,
    start: () => void (isWriting = true),
    /** Nothing is written from now on. What stays is given; left out, nothing of this page does. */
    stop(rest: T | null = null) {
      isWriting = false
      write(rest)
    },
  }
}
