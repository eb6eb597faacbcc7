import { useDebounceFn } from '@vueuse/core'
import { shallowReactive, watch } from 'vue'
import { appShown, onStackChange } from '@/platform/pages'
import { getStorage, removeStorage, setStorage, storageKeys } from '@/platform/storage'
import { readUser } from '@/shell/session'

export interface TypedWords<T> {
  get(subject: unknown): T | undefined
  set(subject: unknown, words: T): void
  delete(subject: unknown): void
}

/** The same in a record of a plan, which is kept, and given up, as a whole. */
export const typedWordsIn = <T>(words: Record<string, T>): TypedWords<T> => ({
  get: (subject) => words[String(subject)],
  set: (subject, typed) => void (words[String(subject)] = typed),
  delete: (subject) => void delete words[String(subject)],
})

interface Entry {
  typedAt: number
  words: unknown
}

const prefix = 'typed:'
const lifetime = 30 * 86_400_000

/** Since the app has started; undefined for what is gone. */
const entries = shallowReactive(new Map<string, Entry | undefined>())
const unwritten = new Set<string>()

function write() {
  for (const key of unwritten) {
    try {
      setStorage(key, entries.get(key))
      unwritten.delete(key)
    } catch {
      // A device without room keeps nothing; what was typed is still there until the app closes.
    }
  }
}
const writeSoon = useDebounceFn(write, 1000, { maxWait: 5000 })
onStackChange(write)
watch(appShown, write, { flush: 'sync' })
// Another window has typed on, or sent it.
addEventListener('storage', ({ key }) => void (key && !unwritten.has(key) && entries.delete(key)))

function find(key: string): Entry | undefined {
  if (entries.has(key)) return entries.get(key)
  const entry = getStorage<Entry>(key) || undefined
  if (!entry || entry.typedAt > Date.now() - lifetime) return entry
  removeStorage(key)
}

let isSwept = false
function sweep() {
  if (!isSwept) storageKeys().forEach((key) => key.startsWith(prefix) && find(key))
  isSwept = true
}

/**
 * What was typed and not sent, by subject, on the device: it outlives its page and the app for 30 days. It belongs to
 * whoever is signed in when a page opens, not to whoever is when it closes. What a guest types lives as long as the page.
 */
export function typedWords<T>(kind: string, user: unknown = readUser()?.id): TypedWords<T> {
  if (!user) return shallowReactive(new Map<unknown, T>())
  sweep()
  const keyOf = (subject: unknown) => `${prefix}${user}:${kind}:${subject ?? ''}`
  return {
    get: (subject) => find(keyOf(subject))?.words as T | undefined,
    set(subject, words) {
      const key = keyOf(subject)
      entries.set(key, { typedAt: Date.now(), words })
      unwritten.add(key)
      void writeSoon()
    },
    delete(subject) {
      const key = keyOf(subject)
      if (!find(key)) return
      entries.set(key, undefined)
      unwritten.delete(key)
      removeStorage(key)
    },
  }
}
