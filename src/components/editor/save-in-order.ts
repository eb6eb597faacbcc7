import { promiseTimeout } from '@vueuse/core'

/** If a save takes longer than this, its connection is probably broken, and the next save no longer waits for it. */
const maxWaitMs = 30_000

/** The last save of each text, by the key of the text, such as `chapter:3`. Resolves when the save has ended. */
const lastSaves = new Map<string, Promise<unknown>>()

/**
 * Sends a save of a text as soon as the previous save of the same text has ended. On a slow connection, users may close
 * an editor during a save, open it again and save a newer text. If both requests ran at the same time, the older text
 * could arrive last and replace the newer one.
 */
export function saveInOrder<Reply>(textKey: string, send: () => Promise<Reply>): Promise<Reply> {
  const previous = lastSaves.get(textKey)
  const save = previous ? Promise.race([previous, promiseTimeout(maxWaitMs)]).then(send) : send()
  const ended = save.then(
    () => {},
    () => {},
  )
  lastSaves.set(textKey, ended)
  void ended.then(() => lastSaves.get(textKey) === ended && lastSaves.delete(textKey))
  return save
}

/** Whether a save of the text is running. Its editor may have been closed in the meantime. */
export const isSaveRunning = (textKey: string) => lastSaves.has(textKey)
