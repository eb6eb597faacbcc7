/** Throws `error` outside of the running code: it is reported as an uncaught error, but does not stop that code. */
export const throwLater = (error: unknown) =>
  queueMicrotask(() => {
    throw error
  })

/** Calls all callbacks, even if one of them throws an error. */
export function callAll<Values extends unknown[]>(
  callbacks: Iterable<(...values: Values) => unknown>,
  ...values: Values
) {
  for (const callback of [...callbacks]) {
    try {
      callback(...values)
    } catch (error) {
      throwLater(error)
    }
  }
}
