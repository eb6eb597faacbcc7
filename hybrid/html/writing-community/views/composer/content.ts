import type { Words } from './draft'
import type { ModeName } from './modes'

/** The words of a draft as the service takes them; an answer names its topic. */
export function contentOf(name: ModeName, { title, body, editor_note }: Words, post?: string) {
  if (name === 'answer') return { post_id: post, text: body.trim() }
  return {
    kind: name,
    title: title.trim(),
    // The first line of a manuscript may be indented.
    body: name === 'manuscript' ? body : body.trim(),
    editor_note,
    category: name === 'discussion' ? undefined : '写作讨论',
    coins: 0,
  }
}
