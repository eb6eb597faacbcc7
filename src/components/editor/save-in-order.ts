import { promiseTimeout } from '@vueuse/core'

/** If a save takes longer than this, its connection is probably broken, and the next save no longer waits for it. */
const maxSaveMs = 30_000
/** A save does not wait longer than this for a check. */
const maxCheckMs = 1000

/** The last save of each text, by the key of the text, such as `chapter:3`. Resolves when the save has ended. */
const lastSaves = new Map<string, Promise<unknown>>()

/** Called before a save. If it returns a promise, the save waits for that. */
type Check = () => Promise<unknown> | undefined
/** The check of each text, by the key of the text. */
const checks = new Map<string, Check>()
/**
 * Calls `check` before each save of the text, for example to look for a newer text that the save would replace. Returns a
 * function that ends this.
 */
export function checkBeforeSaves(textKey: string, check: Check) {
  checks.set(textKey, check)
  return () => void (checks.get(textKey) === check && checks.delete(textKey))
}

let saveEventCount = 0
/** Counts the beginnings and ends of all saves. If the number has not changed, no text was saved in the meantime. */
export const countSaveEvents = () => saveEventCount

const waitFor = (promise: Promise<unknown> | undefined, maxMs: number) =>
  promise && Promise.race([promise.catch(() => {}), promiseTimeout(maxMs)])

/**
 * Sends a save of a text as soon as the previous save of the same text has ended. On a slow connection, users may close
 * an editor during a save, open it again and save a newer text. If both requests ran at the same time, the older text
 * could arrive last and replace the newer one.
 */
export function saveInOrder<Reply>(textKey: string, send: () => Promise<Reply>): Promise<Reply> {
  const previous = waitFor(lastSaves.get(textKey), maxSaveMs)
  const check = waitFor(checks.get(textKey)?.(), maxCheckMs)
  saveEventCount++
  const save = previous || check ? Promise.all([previous, check]).then(send) : send()
  const countEnd = () => void saveEventCount++
  const ended = save.then(countEnd, countEnd)
  lastSaves.set(textKey, ended)
  void ended.then(() => lastSaves.get(textKey) === ended && lastSaves.delete(textKey))
  return save
}
