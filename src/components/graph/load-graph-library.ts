/** Array methods that the graph library uses and that old phones do not have. */
const arrayPolyfills: Record<string, (this: unknown[], ...values: any[]) => unknown[]> = {
  toReversed() {
    return [...this].reverse()
  },
  toSorted(compare) {
    return [...this].sort(compare)
  },
}

export async function loadGraphLibrary() {
  for (const [name, value] of Object.entries(arrayPolyfills))
    if (!(name in Array.prototype))
      Object.defineProperty(Array.prototype, name, { value, configurable: true, writable: true })
  return (await import('vis-network/esnext')).Network
}
