/**
 * Makes room when the storage of the device is full.
 *
 * The keys of all data that can be deleted are listed in this file, because the code that stores the data may not be
 * loaded yet. The writing community, which runs in an iframe and shares the storage, never loads that code.
 */
import { parseJson } from './json'

type StoredRecord = Record<string, any>

/**
 * Removes the user's own photos from the unsaved covers of a work. Covers from other sources, such as AI, are kept.
 * Returns null if no cover is left.
 */
function withoutPhotos({ covers = {}, ...rest }: StoredRecord) {
  const others = Object.entries<StoredRecord>(covers).filter(([, cover]) => !cover.isOwn)
  return others.length ? { ...rest, covers: Object.fromEntries(others) } : null
}

/**
 * Shortens the backup of an editor: deletes `setAside`, the older texts that the user could restore. If the app was
 * closed while AI was writing, the first of these texts is kept. It is the user's text from before AI began, and may
 * never have been saved. Returns null if nothing is left.
 */
export const withoutReplacedTexts = (draft: StoredRecord) =>
  draft.current || draft.wasWriting
    ? { ...draft, setAside: draft.wasWriting ? draft.setAside.slice(0, 1) : [] }
    : null

/**
 * The data that can be deleted, the least important first. `reduce` returns the part of a value that has to be kept.
 */
const removableData: { keyPattern: RegExp; reduce?: (kept: StoredRecord) => StoredRecord | null }[] = [
  // Caches are deleted first, because they can be loaded again. `writing-supplements` only helps the feed to avoid
  // works that it has shown before, and `debug_prompt` is stored only for developers.
  {
    keyPattern:
      /^(articles_|novels_|home_(banners_cache|cache_timestamp)$|writing-supplements:|debug_prompt$)/,
  },
  // Of the unsaved covers, only photos are deleted, because the user can choose them again. Other covers may have
  // been paid for.
  { keyPattern: /^(story_)?cover:/, reduce: withoutPhotos },
  { keyPattern: /^(chapter|story|world_chapter)_draft:/, reduce: withoutReplacedTexts },
]

/** The texts that were opened in an editor are listed under this key, the latest last. */
export const openedTextsKey = 'opened_texts'

/**
 * Yields the changes to stored data that make room for `text`, the new value of `key`. The least important data comes
 * first. Each change shortens a stored value to `rest`, or deletes it if `rest` is null.
 *
 * `text` itself may be shortened, but not deleted. If it would be the next to be deleted, the function stops, because
 * all remaining data is more important.
 */
function* stepsToMakeRoom(
  key: string,
  text: string,
): Generator<[storedKey: string, rest: string | null], undefined> {
  const textOf = (storedKey: string) => (storedKey === key ? text : localStorage.getItem(storedKey)!)
  const openedKeys: string[] = parseJson(textOf(openedTextsKey)) ?? []
  const storageKeys = [...new Set([key, ...Object.keys(localStorage)])]
  // The backups of the editors that were opened longest ago are deleted or shortened first.
  storageKeys.sort((one, other) => openedKeys.indexOf(one) - openedKeys.indexOf(other))
  for (const { keyPattern, reduce } of removableData)
    for (const storedKey of storageKeys.filter((storedKey) => keyPattern.test(storedKey))) {
      const storedText = textOf(storedKey)
      const keptRecord = reduce?.(parseJson(storedText))
      if (!keptRecord && storedKey === key) return
      const rest = keptRecord ? JSON.stringify(keptRecord) : null
      if (rest !== storedText) yield [storedKey, rest]
    }
}

/**
 * Stores a text. On a full device, less important data is deleted until the text fits. If there is still not enough
 * space, everything is restored and the error is thrown.
 *
 * Returns the new values of all keys that have changed. The value of a deleted key is null.
 */
export function storeText(key: string, text: string): Map<string, string | null> {
  const previousTexts = new Map<string, string>()
  const changed = new Map<string, string | null>()
  const steps = stepsToMakeRoom(key, text)
  for (;;) {
    try {
      localStorage.setItem(key, text)
      return changed.set(key, text)
    } catch (quotaError) {
      const step = steps.next().value
      if (!step) {
        previousTexts.forEach((previousText, storedKey) => localStorage.setItem(storedKey, previousText))
        throw quotaError
      }
      const [storedKey, rest] = step
      if (storedKey === key) text = rest!
      else {
        previousTexts.set(storedKey, localStorage.getItem(storedKey)!)
        changed.set(storedKey, rest)
        if (rest === null) localStorage.removeItem(storedKey)
        else localStorage.setItem(storedKey, rest)
      }
    }
  }
}
