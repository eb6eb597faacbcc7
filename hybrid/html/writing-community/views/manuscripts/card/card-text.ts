import type { Manuscript } from '../manuscript'

const longestExcerpt = 108

/** How a manuscript begins, in one piece. `item` is the same manuscript with its whole text, once it is there. */
export function excerptOf(row: Manuscript, item?: Manuscript) {
  const text = (row.manuscript_excerpt || row.excerpt || item?.body || '').trim().replace(/\s+/g, ' ')
  // Of a long text no more is taken apart than may be shown.
  const characters = [...text.slice(0, 2 * longestExcerpt + 2)]
  return characters.length > longestExcerpt ? `${characters.slice(0, longestExcerpt).join('')}…` : text
}

export const editorNoteOf = (row: Manuscript, item?: Manuscript) =>
  (row.editor_note || item?.editor_note || '').trim()
