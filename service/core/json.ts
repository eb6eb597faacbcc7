/**
 * The real service may send numbers and booleans as text, and the app has to understand both forms. With
 * `REPLIES=text` in the environment, this service does the same. The fields in `neverText` are never changed.
 */
const writesText = process.env.REPLIES === 'text'
const neverText = ['code', 'success', 'show_prompt']

function asText(field: string, value: unknown) {
  if (neverText.includes(field)) return value
  if (typeof value === 'boolean') return value ? '1' : '0'
  return typeof value === 'number' ? String(value) : value
}

/** Converts a record to JSON, for a reply or for one event of a stream. */
export const toJson = (record: unknown) => JSON.stringify(record, writesText ? asText : undefined)

export const jsonReply = (record: unknown, status = 200) =>
  new Response(toJson(record), { status, headers: { 'Content-Type': 'application/json' } })
