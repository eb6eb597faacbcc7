/** What a JSON text stands for; anything else, broken JSON included, as it is. */
export function parseJson(value: unknown): any {
  // An error costs a slow phone up to 50 ms at the start, and most keys of the storage are absent.
  if (typeof value !== 'string' || !value) return value
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}

export const isRecord = (value: unknown): value is Record<string, any> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
