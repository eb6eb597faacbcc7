import type { DraftFields } from './draft'
import type { ModeName } from './modes'

/** Returns the texts of a draft in the format that the service expects. Answers need the id of their topic. */
export function contentOf(modeName: ModeName, { title, body, editor_note }: DraftFields, topicId?: string) {
  if (modeName === 'answer') return { post_id: topicId, text: body.trim() }
  return {
    kind: modeName,
    title: title.trim(),
    // Spaces at the beginning of a manuscript are kept: its first line may be indented.
    body: modeName === 'manuscript' ? body : body.trim(),
    editor_note,
    category: modeName === 'discussion' ? undefined : '写作讨论',
    coins: 0,
  }
}
