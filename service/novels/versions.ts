/*
 * Keeps the history of generated texts, where each version belongs to a scope, a kind and an id
 * joined by a colon. A version is added as generating and completed later through the function
 * that beginVersion returns. Reading, restoring and comparing single versions all pass through
 * versionOf, which ties them to the signed-in user.
 */
import { ok, pageOf, Refusal, type Call, type Store } from '../core/call.ts'
import { addRow, rowsOf } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import { countWords } from '../core/words.ts'
import { chapterOf, novelOf } from './owned.ts'
import type { GenerationRow, Scope } from './rows.ts'

export const versionsOf = (store: Store, scope: string) =>
  rowsOf(store.generations).filter((version) => version.scope === scope)

/** Adds a version that is still being written. The returned function stores its finished text. */
export function beginVersion(store: Store, scope: Scope, more: Partial<GenerationRow> = {}) {
  // The number is worked out before the row is added, so a scope with 45 versions gets 46.
  const version = addRow(store.generations, {
    scope,
    generation_no: versionsOf(store, scope).length + 1,
    created_at: timeText(),
    status: 'generating',
    content: '',
    word_count: 0,
    ...more,
  })
  return (content: string) => {
    const word_count = countWords(content)
    Object.assign(version, { status: 'completed', content, word_count })
    return word_count
  }
}

/**
 * Unfinished versions have null as preview, while a failed one without text has an empty string.
 */
export const previewOf = ({ status, content }: GenerationRow) =>
  status === 'generating' ? null : content.slice(0, 120)

export function listVersions({ store, query }: Call, scope: Scope) {
  // The filter in versionsOf creates a new array, so reversing it in place leaves the store as it
  // was. The newest version comes first.
  const { list, pagination } = pageOf(versionsOf(store, scope).reverse(), query)
  return ok({
    list: list.map((version) => ({
      ...version,
      chapter_intel: undefined,
      content_preview: previewOf(version),
    })),
    pagination,
  })
}

/** Returns a version of a text that belongs to the signed-in user. */
export function versionOf(call: Call, id: unknown) {
  const version = call.store.generations[String(id)]
  if (!version) throw new Refusal('该版本不存在', 404)
  // A scope of chapter:1 splits into the kind chapter and the id 1, still a string.
  const [kind, text] = version.scope.split(':')
  // The results are dropped, so these calls can stop the request only by throwing.
  if (kind === 'chapter') chapterOf(call, text)
  else novelOf(call, text)
  return version
}

/**
 * Refuses failed versions as well as those still being written.
 */
export function versionToRestore(call: Call) {
  const version = versionOf(call, call.body.history_id)
  if (version.status !== 'completed') throw new Refusal('该版本没有可恢复的内容')
  return version
}

export const textsToCompare = (call: Call) =>
  [call.body.version_a_id, call.body.version_b_id].map((id) => versionOf(call, id).content)
