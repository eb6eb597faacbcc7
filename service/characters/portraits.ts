import { Refusal, type Call, type Store } from '../core/call.ts'
import { picture } from '../core/pictures.ts'
import { rowsOf } from '../core/rows.ts'
import type { ImageTaskRow } from '../core/tables.ts'
import { adventuresOf } from './gugu/adventures.ts'

/** Somebody whom the user may change: one on the way, or one that exists. */
export function ownCharacter({ store, user }: Call, id: unknown) {
  const character = store.characterDrafts[String(id)] ?? store.ocCharacters[String(id)]
  if (character?.user_id !== user.id) throw new Refusal('角色不存在或已被删除', 404)
  return character
}

export const paintPortrait = (call: Call, task: ImageTaskRow) =>
  picture(900, 1200, `${ownCharacter(call, task.subject_id).name}${task.id}`, 'portrait')

/** Who was there from the beginning has sat for one portrait, and brought others home from adventures. */
function earlierPortraits(store: Store, character: number) {
  const brought = adventuresOf(store, character).filter(({ user_id, image_url }) => !user_id && image_url)
  if (!brought.length) return []
  const { name } = store.ocCharacters[character]
  return [
    { id: character * 1000, url: picture(600, 800, name, 'portrait'), play_name: '' },
    ...brought.slice(0, 24).map(({ id, title }) => ({
      id,
      url: picture(900, 1200, `${name}·${id}`, 'portrait'),
      play_name: title,
    })),
  ]
}

/** The latest first, and before them the one that stands for the character. */
export function portraitsOf(store: Store, character: number) {
  const shown = store.ocCharacters[character]?.portrait_url
  const confirmed = rowsOf(store.portraits).filter(({ character_id }) => character_id === character)
  const own = confirmed.reverse().map(({ id, url }) => ({ id, url, play_name: '' }))
  return [...own, ...earlierPortraits(store, character)]
    .map((row) => ({ ...row, portrait_thumb_url: row.url, is_display: row.url === shown ? 1 : 0 }))
    .sort((one, other) => other.is_display - one.is_display)
}
