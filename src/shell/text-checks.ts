import { containsAny } from '@/api/failure-keywords'
import {
  LOW_AGE_RISKS,
  MINOR_IDENTITY_WORDS,
  PLAIN_MINOR_WORDS,
  RISKY_BEHAVIOUR_WORDS,
  SCHOOL_CLASS_RISKS,
  SENSITIVE_NAME_LIST,
} from './text-check-words'

type Part = readonly string[] | RegExp

/** Each sequence within one line, with anything between its parts. */
const riskySequences: Part[][] = [
  [/(\d{1,2}|[零一二三四五六七八九十]{1,3})\s*岁/g, MINOR_IDENTITY_WORDS, RISKY_BEHAVIOUR_WORDS],
  [PLAIN_MINOR_WORDS, RISKY_BEHAVIOUR_WORDS],
  [['低龄'], LOW_AGE_RISKS],
  [/\d{1,2}\s*岁/g, /\d+\s*(年级|班)/g, SCHOOL_CLASS_RISKS],
]

/** Where the part that ends first from here on ends; -1 when there is none. */
function endOf(part: Part, line: string, from: number) {
  if (part instanceof RegExp) {
    part.lastIndex = from
    return part.test(line) ? part.lastIndex : -1
  }
  const ends = part.flatMap((word) => {
    const at = line.indexOf(word, from)
    return at < 0 ? [] : [at + word.length]
  })
  return ends.length ? Math.min(...ends) : -1
}

/** Walks the line once per sequence: one pattern over all parts would take minutes for a long chapter. */
const holds = (line: string, sequence: Part[]) =>
  sequence.reduce((from, part) => (from < 0 ? from : endOf(part, line, from)), 0) >= 0

/** Children or minors together with smoking, drinking, violence, drugs, gambling, sex or crime. */
export function hasMinorRisk(value: unknown) {
  if (typeof value !== 'string' || !value) return false
  const text = value.toLowerCase()
  if (!containsAny(text, RISKY_BEHAVIOUR_WORDS)) return false
  const age = /(\d{1,2})\s*岁/.exec(text)?.[1]
  return (
    (age !== undefined && Number(age) < 18) ||
    /(未满|不满|不到)\s*(\d{1,2}|十八)\s*岁/.test(text) ||
    text.split(/[\r\n]/).some((line) => riskySequences.some((sequence) => holds(line, sequence)))
  )
}

/** Whether a creation form must refuse the text. */
export function containsSensitiveText(value: unknown) {
  if (typeof value !== 'string' || !value) return false
  const text = value.toLowerCase()
  return hasMinorRisk(text) || SENSITIVE_NAME_LIST.some((name) => text.includes(name.toLowerCase()))
}
