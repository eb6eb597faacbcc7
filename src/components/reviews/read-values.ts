import { parseList, parseRecord } from '@/api/replies'

const quoted = String.raw`"(?:\\[^]|[^"\\])*"`
/** Drops what stands between the quoted texts of a JSON, never a part of them. */
const dropBetweenTexts = (json: string, what: string) =>
  json.replace(new RegExp(`(${quoted})|${what}`, 'g'), '$1')

/** An AI writes JSON as people do: with comments, with a comma behind the last entry, with line breaks in its texts. */
function repair(json: string) {
  const withoutComments = dropBetweenTexts(json, String.raw`//.*|/\*[^]*?\*/`)
  return dropBetweenTexts(withoutComments, String.raw`,(?=\s*[}\]])`).replace(/\s+/g, ' ')
}

/** The record in an AI's reply, whatever stands around it. Undefined when there is none to be read. */
export function readRecord(value: unknown): Record<string, unknown> | undefined {
  if (typeof value !== 'string') return parseRecord(value)
  const json = value.slice(value.indexOf('{'), value.lastIndexOf('}') + 1)
  return parseRecord(json) ?? parseRecord(repair(json))
}

export function textIn(value: unknown): string | undefined {
  const isText = typeof value === 'string' || typeof value === 'number'
  return (isText && String(value).trim()) || undefined
}

/** What an AI says without any record. One that broke is none, nor is a web page. */
export function plainWords(value: unknown): string | undefined {
  const words = typeof value === 'string' ? textIn(value) : undefined
  return words && !/[{}]|^</.test(words) ? words : undefined
}

/** A list that came as one text is a list of one. */
export function textsIn(value: unknown): string[] | undefined {
  const texts = (parseList(value) ?? [value]).map(textIn).filter((text) => text !== undefined)
  return texts.length ? texts : undefined
}

/** Also of a text such as "85分". */
export function numberIn(value: unknown): number | undefined {
  const number = Number.parseFloat(textIn(value) ?? '')
  return Number.isFinite(number) ? number : undefined
}

/** What was read of a record; undefined when none of it was there. */
export const filled = <T extends object>(read: T): T | undefined =>
  Object.values(read).some((value) => value !== undefined) ? read : undefined
