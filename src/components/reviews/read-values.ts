import { parseList, parseRecord } from '@/api/replies'

const stringPattern = String.raw`"(?:\\[^]|[^"\\])*"`
/** Removes everything that matches `pattern` from JSON text, except within its strings. */
const removeOutsideStrings = (json: string, pattern: string) =>
  json.replace(new RegExp(`(${stringPattern})|${pattern}`, 'g'), '$1')

/**
 * Corrects the usual mistakes in JSON that AI has written: comments, a comma after the last entry, and line breaks in
 * strings.
 */
function repair(json: string) {
  const withoutComments = removeOutsideStrings(json, String.raw`//.*|/\*[^]*?\*/`)
  return removeOutsideStrings(withoutComments, String.raw`,(?=\s*[}\]])`).replace(/\s+/g, ' ')
}

/**
 * Parses the JSON object in an AI's reply, even if there is other text around it. Returns undefined if there is none,
 * or if it cannot be parsed.
 */
export function readRecord(value: unknown): Record<string, unknown> | undefined {
  if (typeof value !== 'string') return parseRecord(value)
  const json = value.slice(value.indexOf('{'), value.lastIndexOf('}') + 1)
  return parseRecord(json) ?? parseRecord(repair(json))
}

export function textIn(value: unknown): string | undefined {
  const isText = typeof value === 'string' || typeof value === 'number'
  return (isText && String(value).trim()) || undefined
}

/**
 * Returns an AI's reply if it is plain text instead of JSON. Broken JSON and HTML error pages do not count as plain
 * text.
 */
export function plainText(value: unknown): string | undefined {
  const text = typeof value === 'string' ? textIn(value) : undefined
  return text && !/[{}]|^</.test(text) ? text : undefined
}

/** Returns the texts of a list. A single text counts as a list with one entry. */
export function textsIn(value: unknown): string[] | undefined {
  const texts = (parseList(value) ?? [value]).map(textIn).filter((text) => text !== undefined)
  return texts.length ? texts : undefined
}

/** Reads a number, even if it is followed by a unit, such as "85分". */
export function numberIn(value: unknown): number | undefined {
  const number = Number.parseFloat(textIn(value) ?? '')
  return Number.isFinite(number) ? number : undefined
}

export const undefinedIfEmpty = <T extends object>(record: T): T | undefined =>
  Object.values(record).some((value) => value !== undefined) ? record : undefined
