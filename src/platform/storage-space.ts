/**
 * Makes room when the storage of the device is full.
 *
 * The keys of all data that can be deleted are listed in this file, and not in the code that stores the data. That
 * code may not be loaded yet, and the writing community, which shares the storage, does not contain it.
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
 * Shortens the backup of an editor: removes `setAside`, the earlier texts that the user could restore. When AI begins
 * to write, the user's text becomes the first of them. If AI was still writing when the app was closed, this text is
 * kept, because the user may never have saved it. Returns null if nothing is left.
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
 * Yields the values that can be deleted or shortened to make room for `text`, the least important first. `rest` is
 * what is left of a value, or null if it is deleted.
 *
 * `text`, the new value of `key`, has its turn like the stored values and may be shortened, too. If nothing would be
 * left of it, it is not stored at all. For example, a new cache is given up before any written text is deleted.
 */
function* stepsToMakeRoom(
  key: string,
  text: string,
): Generator<[name: string, rest: string | null], undefined> {
  const textOf = (name: string) => (name === key ? text : localStorage.getItem(name)!)
  const openedKeys: string[] = parseJson(textOf(openedTextsKey)) ?? []
  const storageKeys = [...new Set([key, ...Object.keys(localStorage)])]
  // Among the texts of editors, those that were opened longest ago are shortened first.
  storageKeys.sort((one, other) => openedKeys.indexOf(one) - openedKeys.indexOf(other))
  for (const { keyPattern, reduce } of removableData)
    for (const name of storageKeys.filter((name) => keyPattern.test(name))) {
      const storedText = textOf(name)
      const keptRecord = reduce?.(parseJson(storedText))
      if (!keptRecord && name === key) return
      const rest = keptRecord ? JSON.stringify(keptRecord) : null
      if (rest !== storedText) yield [name, rest]
    }
}

/**
 * Stores a text. On a full device, less important data is deleted until the text fits. Returns all values that have
 * changed, by their keys. If there is still not enough space, everything is restored and the error is thrown.
 */
export function storeText(key: string, text: string): Map<string, string | null> {
  const previousTexts = new Map<string, string>()
  const changed = new Map<string, string | null>()
  const steps = stepsToMakeRoom(key, text)
  for (;;) {
    try {
      localStorage.setItem(key, text)
      return changed.set(key, text)
    } catch (full) {
      const step = steps.next().value
      if (!step) {
        previousTexts.forEach((previousText, name) => localStorage.setItem(name, previousText))
        throw full
      }
      const [name, rest] = step
      if (name === key) text = rest!
      else {
        previousTexts.set(name, localStorage.getItem(name)!)
        changed.set(name, rest)
        if (rest === null) localStorage.removeItem(name)
        else localStorage.setItem(name, rest)
      }
    }
  }
}
