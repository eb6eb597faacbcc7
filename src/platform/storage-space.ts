/**
 * What gives way on a full device. It is known by its keys: whoever keeps it may not have been loaded since the app
 * started, and is no part of the writing community, which shares the device.
 */
import { parseJson } from './json'

type Kept = Record<string, any>

/** Null when nothing else is left. */
function withoutPhotos({ covers = {}, ...rest }: Kept) {
  const others = Object.entries<Kept>(covers).filter(([, cover]) => !cover.isOwn)
  return others.length ? { ...rest, covers: Object.fromEntries(others) } : null
}

/**
 * The same for the texts that were replaced in an editor. Unsaved ones stay, also the first one of those set aside where
 * a run was to write another in its place.
 */
export const withoutReplacedTexts = (draft: Kept) =>
  draft.current || draft.wasWriting
    ? { ...draft, setAside: draft.wasWriting ? draft.setAside.slice(0, 1) : [] }
    : null

/** In the order in which they go. */
const kinds: { keys: RegExp; without?: (kept: Kept) => Kept | null }[] = [
  // Page caches, banners and what the feed has shown can be had again; the last prompt is for developers.
  { keys: /^(articles_|novels_|home_(banners_cache|cache_timestamp)$|writing-supplements:|debug_prompt$)/ },
  // Photos can be chosen again. The covers beside them may have been paid for.
  { keys: /^(story_)?cover:/, without: withoutPhotos },
  { keys: /^(chapter|story|world_chapter)_draft:/, without: withoutReplacedTexts },
]

/** Here stand the keys of the texts that were opened in an editor, the latest last. */
export const openedTextsKey = 'opened_texts'

/**
 * Who gives way to a text, one after the other, and what stays there. The text has its own turn: a cache makes no room
 * for itself, and the photo that is kept with a cover goes before any words do.
 */
function* turns(key: string, text: string): Generator<[name: string, rest: string | null], undefined> {
  const textOf = (name: string) => (name === key ? text : localStorage.getItem(name)!)
  const opened: string[] = parseJson(textOf(openedTextsKey)) ?? []
  const names = [...new Set([key, ...Object.keys(localStorage)])]
  names.sort((one, other) => opened.indexOf(one) - opened.indexOf(other))
  for (const { keys, without } of kinds)
    for (const name of names.filter((name) => keys.test(name))) {
      const held = textOf(name)
      const stays = without?.(parseJson(held))
      if (!stays && name === key) return
      const rest = stays ? JSON.stringify(stays) : null
      if (rest !== held) yield [name, rest]
    }
}

/**
 * Puts a text on the device; on a full one others give way until it fits. Returns what has changed, by key. Throws where
 * nothing helps: then all of them are still there.
 */
export function putText(key: string, text: string): Map<string, string | null> {
  const former = new Map<string, string>()
  const changed = new Map<string, string | null>()
  const leaving = turns(key, text)
  for (;;) {
    try {
      localStorage.setItem(key, text)
      return changed.set(key, text)
    } catch (full) {
      const turn = leaving.next().value
      if (!turn) {
        former.forEach((held, name) => localStorage.setItem(name, held))
        throw full
      }
      const [name, rest] = turn
      if (name === key) text = rest!
      else {
        former.set(name, localStorage.getItem(name)!)
        changed.set(name, rest)
        if (rest === null) localStorage.removeItem(name)
        else localStorage.setItem(name, rest)
      }
    }
  }
}
