/** What a JSON text stands for; anything else, broken JSON included, as it is. */
export function parseJson(value: unknown): any {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}
