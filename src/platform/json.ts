/** Parses a JSON text. All other values, broken JSON included, are returned unchanged. */
export function parseJson(value: unknown): any {
  // Most keys that are read from the storage are absent. Parsing their empty text would throw an error, which costs a
  // slow phone up to 50 ms when the app starts.
  if (typeof value !== 'string' || !value) return value
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}

export const isRecord = (value: unknown): value is Record<string, any> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
