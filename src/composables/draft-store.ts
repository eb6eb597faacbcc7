import { useDebounceFn } from '@vueuse/core'
import { shallowReactive, shallowRef, watch } from 'vue'
import { onAppEvent } from '@/platform/events'
import { isAppVisible, onStackChange } from '@/platform/pages'
import { getStorage, removeStorage, setStorage, storageKeys } from '@/platform/storage'
import { readUser } from '@/shell/session'

export interface DraftStore<T> {
  get(subject: unknown): T | undefined
  set(subject: unknown, draft: T): void
  delete(subject: unknown): void
}

/** A draft store that writes into `drafts`. Wizards use it to store the drafts with the rest of their data. */
export const draftStoreIn = <T>(drafts: Record<string, T>): DraftStore<T> => ({
  get: (subject) => drafts[String(subject)],
  set: (subject, draft) => void (drafts[String(subject)] = draft),
  delete: (subject) => void delete drafts[String(subject)],
})

/** A draft as it is stored on the device. */
interface Entry {
  typedAt: number
  /** The draft itself: a text, or a record of fields. */
  words: unknown
}

const prefix = 'typed:'
const lifetimeMs = 30 * 86_400_000

/** The drafts that were changed since the app was started; undefined for deleted drafts. */
const entries = shallowReactive(new Map<string, Entry | undefined>())
/** The keys of drafts that are not stored on the device yet. */
const unwrittenKeys = new Set<string>()

function storeUnwritten() {
  for (const key of unwrittenKeys) {
    try {
      setStorage(key, entries.get(key))
      unwrittenKeys.delete(key)
    } catch {
      // If the device is full, the draft is kept in memory until the app closes.
    }
  }
}
const storeUnwrittenSoon = useDebounceFn(storeUnwritten, 1000, { maxWait: 5000 })
onStackChange(storeUnwritten)
watch(isAppVisible, storeUnwritten, { flush: 'sync' })
// If another window has changed or deleted a draft, it is read from the device again.
addEventListener('storage', ({ key }) => {
  if (key && !unwrittenKeys.has(key)) entries.delete(key)
})

function readOrExpireEntry(key: string): Entry | undefined {
  if (entries.has(key)) return entries.get(key)
  const entry = getStorage<Entry>(key) || undefined
  if (!entry || entry.typedAt > Date.now() - lifetimeMs) return entry
  removeStorage(key)
}

let areExpiredRemoved = false
function removeExpired() {
  if (!areExpiredRemoved) storageKeys().forEach((key) => key.startsWith(prefix) && readOrExpireEntry(key))
  areExpiredRemoved = true
}

/**
 * Keeps the drafts of a guest in memory. If the guest signs in while the page is open, the page shows the drafts of this
 * user, and all drafts that are changed after that are stored for this user.
 */
function guestDraftStore<T>(kind: string): DraftStore<T> {
  const guestDrafts = shallowReactive(new Map<unknown, T>())
  const userDrafts = shallowRef<DraftStore<T>>()
  function switchToUser() {
    const userId = readUser()?.id
    if (userId) userDrafts.value ??= draftStore<T>(kind, userId)
  }
  onAppEvent('loginSuccess', switchToUser)

  return {
    get: (subject) => guestDrafts.get(subject) ?? userDrafts.value?.get(subject),
    set(subject, draft) {
      // Registering signs the guest in, too, but does not always send `loginSuccess`.
      switchToUser()
      // If the user has an earlier draft on the same subject, the guest's draft must not replace it, and stays in memory.
      const hidesUserDraft = guestDrafts.has(subject) && userDrafts.value?.get(subject) !== undefined
      if (!userDrafts.value || hidesUserDraft) return void guestDrafts.set(subject, draft)
      userDrafts.value.set(subject, draft)
      guestDrafts.delete(subject)
    },
    delete(subject) {
      // The guest's draft may have hidden an earlier draft of the user, which is kept.
      if (!guestDrafts.delete(subject)) userDrafts.value?.delete(subject)
    },
  }
}

/**
 * Returns a store for texts that were typed but not sent, such as comments. They stay on the device for 30 days. The
 * functions of the store expect a `subject`: what the text is about, such as the id of an article.
 *
 * The drafts belong to the user who is signed in when the store is created, even if another user signs in later. What
 * a guest has typed is lost with the page.
 */
export function draftStore<T>(kind: string, userId: unknown = readUser()?.id): DraftStore<T> {
  if (!userId) return guestDraftStore(kind)
  removeExpired()
  const keyOf = (subject: unknown) => `${prefix}${userId}:${kind}:${subject ?? ''}`
  return {
    get: (subject) => readOrExpireEntry(keyOf(subject))?.words as T | undefined,
    set(subject, draft) {
      const key = keyOf(subject)
      entries.set(key, { typedAt: Date.now(), words: draft })
      unwrittenKeys.add(key)
      void storeUnwrittenSoon()
    },
    delete(subject) {
      const key = keyOf(subject)
      if (!readOrExpireEntry(key)) return
      entries.set(key, undefined)
      unwrittenKeys.delete(key)
      removeStorage(key)
    },
  }
}
