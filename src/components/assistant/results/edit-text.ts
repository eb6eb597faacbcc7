import { withLineFeeds } from '@/components/prose-field/line-feeds'

/** Where the author selected words or set the caret, in UTF-16 units, and the whole text at that moment. */
export interface EditorPosition {
  start: number
  end: number
  snapshot: string
}

/** NEL is white space to the service, but not to `trim`. */
const edges = /^[\s\u0085]+|[\s\u0085]+$/g
const trimmed = (text: string) => text.replace(edges, '')

/** What the author is paid back for and shown: neither line endings nor blanks at the edges count. */
export const normalised = (text: string) => trimmed(withLineFeeds(text))

export const countFilled = (text: string) => [...text.replace(/[\s\u0085]/g, '')].length
export const selectedText = ({ start, end, snapshot }: EditorPosition) => snapshot.slice(start, end)

/** Puts a result in the place of the selected words; blanks at their edges stay. */
export function replaceSelection({ start, end, snapshot }: EditorPosition, result: string) {
  const selected = snapshot.slice(start, end)
  const [before = ''] = /^[\s\u0085]*/.exec(selected)!
  const [after = ''] = /[\s\u0085]*$/.exec(selected.slice(before.length))!
  return snapshot.slice(0, start) + before + normalised(result) + after + snapshot.slice(end)
}

const breaksIn = (blanks: string | undefined) => blanks?.match(/\r\n?|\n/g)?.length ?? 0
const breaksAfter = (text: string) => breaksIn(/[\r\n]*$/.exec(text)?.[0])
const breaksBefore = (text: string) => breaksIn(/^[\r\n]*/.exec(text)?.[0])
const sentenceEnd = /[。！？.!?…][”’」』】）)\]"']*\s*$/

const gap = (before: string, after: string) =>
  before && after ? '\n'.repeat(Math.max(0, 2 - breaksAfter(before) - breaksBefore(after))) : ''

/** Inside a line the new words join it; between lines, and behind the last sentence, they are a paragraph. */
export function insertWithSpacing({ end, snapshot }: EditorPosition, result: string) {
  const piece = withLineFeeds(result)
  const before = snapshot.slice(0, end)
  const after = snapshot.slice(end)
  const isInline =
    !breaksAfter(before) && !breaksBefore(after) && !(after.trim() === '' && sentenceEnd.test(before))
  return isInline ? before + piece + after : before + gap(before, piece) + piece + gap(piece, after) + after
}

export interface TextPart {
  text: string
  changed: boolean
}

/** Two wordings of one passage, each in up to three parts, of which the middle one differs. */
export function markChange(old: string, next: string): { old: TextPart[]; next: TextPart[] } {
  const [a, b] = [[...old], [...next]]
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
  return { old: parts(a), next: parts(b) }
}
