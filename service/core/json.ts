/** `REPLIES=text`: the service also writes numbers, true and false as text. These fields it never does. */
const writesText = process.env.REPLIES === 'text'
const neverText = ['code', 'success', 'show_prompt']

function inText(field: string, value: unknown) {
  if (neverText.includes(field)) return value
  if (typeof value === 'boolean') return value ? '1' : '0'
  return typeof value === 'number' ? String(value) : value
}

/** A record as it goes out, alone or in a stream. */
export const toJson = (record: unknown) => JSON.stringify(record, writesText ? inText : undefined)

export const jsonReply = (record: unknown, status = 200) =>
  new Response(toJson(record), { status, headers: { 'Content-Type': 'application/json' } })
