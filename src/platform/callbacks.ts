/** Lets an error surface without stopping the work that met it. */
export const reportLater = (error: unknown) =>
  queueMicrotask(() => {
    throw error
  })

/** Calls them all: one that throws keeps no other from its turn. */
export function callAll<Values extends unknown[]>(
  callbacks: Iterable<(...values: Values) => unknown>,
  ...values: Values
) {
  for (const callback of [...callbacks]) {
    try {
      callback(...values)
    } catch (error) {
      reportLater(error)
    }
  }
}
