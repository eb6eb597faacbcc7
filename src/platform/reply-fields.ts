import { isRecord, parseJson } from './json'

// If the service sends fields with these names as text, they are converted to flags or numbers. Only add names of
// fields that never contain text typed by a user: a title such as "1" must stay text.
const flagPrefix = /^_?(is|has|can|need)[_A-Z]/
const otherFlags = new Set(
  (
    'applied archived auto_generated awarded blocked changed compliant completed counted curfew_enabled directional ' +
    'done enabled generating guardian_set level_up locked ok on owner pass passed ready refresh_applied rejected ' +
    'required requires_verification sign_eligible signed sold_out splitting struct_ok submitting test_mode ' +
    'today_signed user_rated valid variable violation vote_recorded'
  ).split(' '),
)
const flagValues = new Map<unknown, unknown>([
  ['0', 0],
  ['1', 1],
  ['false', false],
  ['true', true],
])

const numberFieldPattern =
  /(^|_)(count|num|chapter_no|total|status|level|index|cost|coins)$|_(words|chapter|target|days?)$/
/** Matches only texts that stay the same when they are converted to a number and back, unlike `007`. */
const wholeNumberPattern = /^(0|-?[1-9]\d{0,14})$/

function parseField(name: string, value: unknown) {
  if (typeof value !== 'string') return value
  if (flagPrefix.test(name) || otherFlags.has(name)) return flagValues.get(value) ?? value
  return wholeNumberPattern.test(value) && numberFieldPattern.test(name) ? Number(value) : value
}

/**
 * Empty entries are removed from all lists of records except `gutters`. Its entries belong to the gaps between the
 * images of a comic page, and null means that a gap has no line.
 */
const positionalListField = 'gutters'
function removeEmptyEntries(list: unknown[]) {
  if (list.includes(null) && list.some(isRecord)) list.splice(0, list.length, ...list.filter(isNotNull))
}
const isNotNull = (entry: unknown) => entry !== null

/**
 * Authors store texts in this field, under names that they choose themselves. `normalizeFields` would convert a text
 * with a name such as `level` to a number, so it skips the whole field.
 */
const authorTextsField = 'template_data'

/**
 * Converts flags and numbers that the service has sent as text, because `"0"` and `"false"` would count as true.
 * Changes `reply` itself.
 */
export function normalizeFields<T>(reply: T): T {
  if (typeof reply !== 'object' || reply === null) return reply
  const fields = reply as Record<string, unknown>
  for (const [name, value] of Object.entries(fields)) {
    if (name === authorTextsField) continue
    if (Array.isArray(value) && name !== positionalListField) removeEmptyEntries(value)
    if (typeof value === 'object') normalizeFields(value)
    else fields[name] = parseField(name, value)
  }
  return reply
}

/**
 * Parses `value`, the JSON text of a reply, and converts flags and numbers that the service has sent as text. If
 * `value` is not a text, it is returned unchanged.
 */
export const parseServiceJson = (value: unknown): any =>
  typeof value === 'string' ? normalizeFields(parseJson(value)) : value
