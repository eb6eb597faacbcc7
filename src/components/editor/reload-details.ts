import { watch } from 'vue'

/**
 * Returns a function that loads the details of a text again, such as its title and outline. `shownDetails` returns those on
 * the screen. If they change during the request, the user has saved a change, and the reply may be older. The details are
 * then loaded once more.
 */
export function detailsReloader<Reply>(shownDetails: () => unknown, load: () => Promise<Reply>) {
  let changeCount = 0
  watch(shownDetails, () => void changeCount++, { flush: 'sync' })
  return async function reload(): Promise<Reply> {
    const countBefore = changeCount
    const reply = await load()
    return changeCount === countBefore ? reply : reload()
  }
}

/** Returns a text that is the same for values with the same content. White space does not count. */
const comparableText = (value: unknown) =>
  typeof value === 'string' ? value.replace(/\s/g, '') : JSON.stringify(value)

/**
 * Updates the details on the screen after they were loaded again. The service may have removed white space when it saved a
 * field. Such a field stays as it is: if its text changed while the user is editing it, the cursor would jump to the end.
 */
export function updateDetails<T extends object>(shown: T, stored: Partial<T>) {
  for (const name of Object.keys(stored) as (keyof T)[])
    if (comparableText(shown[name]) !== comparableText(stored[name])) shown[name] = stored[name]!
}
