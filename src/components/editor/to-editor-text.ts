import { withLineFeeds } from '@/components/prose-field/line-feeds'

/** What the editor shows of a chapter as it is stored, which changes only when its author saves. */
export const toEditorText = (text: string | null | undefined) =>
  withLineFeeds(text ?? '')
    .replaceAll('*', ' ')
    .replace(/\n{3,}/g, '\n\n')
