import { withLineFeeds } from '@/components/prose-field/line-feeds'

/**
 * The selection or the caret in the editor. `start` and `end` are positions in `snapshot`, the whole text at that
 * moment.
 */
export interface EditorSelection {
  start: number
  end: number
  snapshot: string
}

/** U+0085 counts as white space for the service, but not for `trim`. */
const edgeBlanks = /^[\s\u0085]+|[\s\u0085]+$/g
const trimBlanks = (text: string) => text.replace(edgeBlanks, '')

/**
 * Returns a text with uniform line breaks, and without white space at its start and end. Two texts that are the same
 * in this form count as unchanged.
 */
export const normalised = (text: string) => trimBlanks(withLineFeeds(text))

export const countNonBlank = (text: string) => [...text.replace(/[\s\u0085]/g, '')].length
export const selectedText = ({ start, end, snapshot }: EditorSelection) => snapshot.slice(start, end)

/**
 * Returns the whole text with `result` instead of the selection. White space at the edges of the selection is kept.
 */
export function replaceSelection({ start, end, snapshot }: EditorSelection, result: string) {
  const selected = snapshot.slice(start, end)
  const [before = ''] = /^[\s\u0085]*/.exec(selected)!
  const [after = ''] = /[\s\u0085]*$/.exec(selected.slice(before.length))!
  return snapshot.slice(0, start) + before + normalised(result) + after + snapshot.slice(end)
}

const breaksIn = (blanks: string | undefined) => blanks?.match(/\r\n?|\n/g)?.length ?? 0
const breaksAfter = (text: string) => breaksIn(/[\r\n]*$/.exec(text)?.[0])
const breaksBefore = (text: string) => breaksIn(/^[\r\n]*/.exec(text)?.[0])
const sentenceEnd = /[。！？.!?…][”’」』】）)\]"']*\s*$/

const missingLineBreaks = (before: string, after: string) =>
  before && after ? '\n'.repeat(Math.max(0, 2 - breaksAfter(before) - breaksBefore(after))) : ''

/**
 * Inserts `result` at the caret and returns the whole text. Within a line, the result continues that line. Between
 * lines, or after the last sentence, it becomes a paragraph of its own.
 */
export function insertWithSpacing({ end, snapshot }: EditorSelection, result: string) {
  const piece = withLineFeeds(result)
  const before = snapshot.slice(0, end)
  const after = snapshot.slice(end)
  const isInline =
    !breaksAfter(before) && !breaksBefore(after) && !(after.trim() === '' && sentenceEnd.test(before))
  return isInline
    ? before + piece + after
    : before + missingLineBreaks(before, piece) + piece + missingLineBreaks(piece, after) + after
}

export interface TextPart {
  text: string
  changed: boolean
}

/**
 * Marks the difference between two versions of a passage. Each version is divided into three parts: the beginning
 * that both have in common, the changed part, and the common end. Empty parts are left out.
 */
export function compareTexts(old: string, revised: string): { old: TextPart[]; revised: TextPart[] } {
  const [a, b] = [[...old], [...revised]]
  const shorter = Math.min(a.length, b.length)
  let start = 0
  while (start < shorter && a[start] === b[start]) start++
  let end = 0
  while (end < shorter - start && a[a.length - 1 - end] === b[b.length - 1 - end]) end++
  const parts = (characters: string[]): TextPart[] =>
    [
      { text: characters.slice(0, start).join(''), changed: false },
      { text: characters.slice(start, characters.length - end).join(''), changed: true },
      { text: characters.slice(characters.length - end).join(''), changed: false },
    ].filter(({ text }) => text)
  return { old: parts(a), revised: parts(b) }
}
