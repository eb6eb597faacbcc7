import { parseJson } from './json'

const prefixed = /^_?(is|has|can|need)[_A-Z]/
/** The others. None of these names ever holds what somebody has typed. */
const named = new Set(
  (
    'archived auto_generated awarded compliant completed counted directional done enabled generating level_up locked ok owner ' +
    'pass passed ready refresh_applied rejected required requires_verification sign_eligible signed sold_out ' +
    'splitting struct_ok submitting test_mode today_signed user_rated valid variable violation vote_recorded'
  ).split(' '),
)
const meant = new Map<unknown, unknown>([
  ['0', 0],
  ['1', 1],
  ['false', false],
  ['true', true],
])

/**
 * The service also writes yes and no as text, of which "0" and "false" would count as yes. Changes the reply itself,
 * which has just arrived.
 */
export function readFlags<T>(reply: T): T {
  if (typeof reply !== 'object' || reply === null) return reply
  const fields = reply as Record<string, unknown>
  for (const [name, value] of Object.entries(fields))
    if (typeof value === 'object') readFlags(value)
    else if (meant.has(value) && (named.has(name) || prefixed.test(name))) fields[name] = meant.get(value)
  return reply
}

/** What a text of the service stands for; anything else as it is. */
export const parseReply = (value: unknown): any =>
  typeof value === 'string' ? readFlags(parseJson(value)) : value
