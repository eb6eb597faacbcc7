import type { Manuscript } from '../manuscript'

const maxExcerptLength = 108

/**
 * The beginning of a manuscript, without line breaks. If its list row contains no text, it is taken from `details`, the
 * same manuscript with all details.
 */
export function reelManuscriptExcerpt(row: Manuscript, details?: Manuscript) {
  const text = (row.manuscript_excerpt || row.excerpt || details?.body || '').trim().replace(/\s+/g, ' ')
  // Split only the beginning into letters, because the text can be long. An emoji has the length 2 in a string, so
  // twice as much is needed.
  const characters = [...text.slice(0, 2 * maxExcerptLength + 2)]
  return characters.length > maxExcerptLength ? `${characters.slice(0, maxExcerptLength).join('')}…` : text
}

export const reelEditorNote = (row: Manuscript, details?: Manuscript) =>
  (row.editor_note || details?.editor_note || '').trim()
