import { containsAny } from '@/api/failure-keywords'
import {
  RISKS_AFTER_LOW_AGE,
  MINOR_IDENTITY_WORDS,
  PLAIN_MINOR_WORDS,
  RISKY_BEHAVIOUR_WORDS,
  RISKS_AFTER_SCHOOL_CLASS,
  SENSITIVE_NAME_LIST,
} from './text-check-words'

type Part = readonly string[] | RegExp

/**
 * A text is risky for minors if one of its lines contains all parts of one of these sequences, in the given order.
 * Other text may stand between the parts. If a part is a list of words, one of these words is enough.
 */
const riskySequences: Part[][] = [
  [/(\d{1,2}|[零一二三四五六七八九十]{1,3})\s*岁/g, MINOR_IDENTITY_WORDS, RISKY_BEHAVIOUR_WORDS],
  [PLAIN_MINOR_WORDS, RISKY_BEHAVIOUR_WORDS],
  [['低龄'], RISKS_AFTER_LOW_AGE],
  [/\d{1,2}\s*岁/g, /\d+\s*(年级|班)/g, RISKS_AFTER_SCHOOL_CLASS],
]

/**
 * Returns the end of the first match of `part` in the line, searching from the position `from`, or -1 if there is no
 * match.
 */
function endOfFirstMatch(part: Part, line: string, from: number) {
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

/**
 * Whether a line contains all parts of `sequence`, in the given order. Searches for one part after the other, because
 * a single regular expression for all parts would take minutes for a long chapter.
 */
const hasSequence = (line: string, sequence: Part[]) =>
  sequence.reduce((from, part) => (from < 0 ? from : endOfFirstMatch(part, line, from)), 0) >= 0

/**
 * Whether a text mentions children or minors together with smoking, drinking, violence, drugs, gambling, sex or
 * crime.
 */
export function hasMinorRisk(value: unknown) {
  if (typeof value !== 'string' || !value) return false
  const text = value.toLowerCase()
  if (!containsAny(text, RISKY_BEHAVIOUR_WORDS)) return false
  const age = /(\d{1,2})\s*岁/.exec(text)?.[1]
  return (
    (age !== undefined && Number(age) < 18) ||
    /(未满|不满|不到)\s*(\d{1,2}|十八)\s*岁/.test(text) ||
    text.split(/[\r\n]/).some((line) => riskySequences.some((sequence) => hasSequence(line, sequence)))
  )
}

/**
 * Whether a creation form must refuse a text, because of a banned name or because it shows minors in a risky context.
 */
export function containsSensitiveText(value: unknown) {
  if (typeof value !== 'string' || !value) return false
  const text = value.toLowerCase()
  return hasMinorRisk(text) || SENSITIVE_NAME_LIST.some((name) => text.includes(name.toLowerCase()))
}
