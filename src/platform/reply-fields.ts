import { isRecord, parseJson } from './json'

// None of all these names ever holds what somebody has typed.
const flagPrefix = /^_?(is|has|can|need)[_A-Z]/
const otherFlags = new Set(
  (
    'applied archived auto_generated awarded blocked changed compliant completed counted curfew_enabled directional ' +
    'done enabled generating guardian_set level_up locked ok on owner pass passed ready refresh_applied rejected ' +
    'required requires_verification sign_eligible signed sold_out splitting struct_ok submitting test_mode ' +
    'today_signed user_rated valid variable violation vote_recorded'
  ).split(' '),
)
const meant = new Map<unknown, unknown>([
  ['0', 0],
  ['1', 1],
  ['false', false],
  ['true', true],
])

const countName =
  /(^|_)(count|num|chapter_no|total|status|level|index|cost|coins)$|_(words|chapter|target|days?)$/
/** Reads the same as a number. */
const wholeNumber = /^(0|-?[1-9]\d{0,14})$/

function meaningOf(name: string, value: unknown) {
  if (typeof value !== 'string') return value
  if (flagPrefix.test(name) || otherFlags.has(name)) return meant.get(value) ?? value
  return wholeNumber.test(value) && countName.test(name) ? Number(value) : value
}

/** In a list of records an empty entry is none, unless each stands for its place. */
const places = 'gutters'
function dropEmpty(list: unknown[]) {
  if (list.includes(null) && list.some(isRecord)) list.splice(0, list.length, ...list.filter(isThere))
}
const isThere = (entry: unknown) => entry !== null

/** What authors have filled in, by names of their own. */
const filledIn = 'template_data'

/**
 * The service also writes yes and no as text, and whole numbers: "0" and "false" would count as yes. Changes the reply
 * itself, which has just arrived.
 */
export function normalizeFields<T>(reply: T): T {
  if (typeof reply !== 'object' || reply === null) return reply
  const fields = reply as Record<string, unknown>
  for (const [name, value] of Object.entries(fields)) {
    if (name === filledIn) continue
    if (Array.isArray(value) && name !== places) dropEmpty(value)
    if (typeof value === 'object') normalizeFields(value)
    else fields[name] = meaningOf(name, value)
  }
  return reply
}

/** What a text of the service stands for; anything else as it is. */
export const parseReply = (value: unknown): any =>
  typeof value === 'string' ? normalizeFields(parseJson(value)) : value
