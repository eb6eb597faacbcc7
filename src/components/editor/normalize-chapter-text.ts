import { withLineFeeds } from '@/components/prose-field/line-feeds'

/**
 * Replaces asterisks by spaces, because AI marks words with them. A line that contains only asterisks stays: authors
 * type `***` between two scenes.
 */
export const withoutAsterisks = (text: string) =>
  text.replace(/^.*[^*\s].*$/gm, (line) => line.replaceAll('*', ' '))

/**
 * Returns a stored text as the editor shows it: without asterisks, and with at most one empty line in a row. The
 * stored text stays as it is until the user saves.
 */
export const normalizeChapterText = (text: string | null | undefined) =>
  withoutAsterisks(withLineFeeds(text ?? '')).replace(/\n{3,}/g, '\n\n')
