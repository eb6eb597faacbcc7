import { withLineFeeds } from '@/components/prose-field/line-feeds'

/**
 * Returns a stored text as the editor shows it: without asterisks, and with at most one empty line in a row. The
 * stored text stays as it is until the user saves.
 */
export const normalizeChapterText = (text: string | null | undefined) =>
  withLineFeeds(text ?? '')
    .replaceAll('*', ' ')
    .replace(/\n{3,}/g, '\n\n')
