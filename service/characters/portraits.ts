import { Refusal, type Call, type Store } from '../core/call.ts'
import { picture } from '../core/pictures.ts'
import { rowsOf } from '../core/rows.ts'
import type { ImageTaskRow } from '../core/tables.ts'
import { adventuresOf } from './gugu/adventures.ts'

/** Returns a character of the user, even one that is still being created. Refuses characters of other users. */
export function ownCharacter({ store, user }: Call, id: unknown) {
  const character = store.characterDrafts[String(id)] ?? store.ocCharacters[String(id)]
  if (character?.user_id !== user.id) throw new Refusal('角色不存在或已被删除', 404)
  return character
}

export const paintPortrait = (call: Call, task: ImageTaskRow) =>
  picture(900, 1200, `${ownCharacter(call, task.subject_id).name}${task.id}`, 'portrait')

/**
 * Returns the portraits that a character of the seed data has from the start: one portrait of the character itself,
 * and one for each of its adventures that has a picture, up to 24. New characters have none.
 */
function earlierPortraits(store: Store, character: number) {
  const adventures = adventuresOf(store, character).filter(({ user_id, image_url }) => !user_id && image_url)
  if (!adventures.length) return []
  const { name } = store.ocCharacters[character]
  return [
    { id: character * 1000, url: picture(600, 800, name, 'portrait'), play_name: '' },
    ...adventures.slice(0, 24).map(({ id, title }) => ({
      id,
      url: picture(900, 1200, `${name}·${id}`, 'portrait'),
      play_name: title,
    })),
  ]
}

/** Returns the portraits of a character: first the displayed one, then the others from the latest to the oldest. */
export function portraitsOf(store: Store, character: number) {
  const displayedUrl = store.ocCharacters[character]?.portrait_url
  const confirmed = rowsOf(store.portraits).filter(({ character_id }) => character_id === character)
  const own = confirmed.reverse().map(({ id, url }) => ({ id, url, play_name: '' }))
  return [...own, ...earlierPortraits(store, character)]
    .map((row) => ({ ...row, portrait_thumb_url: row.url, is_display: row.url === displayedUrl ? 1 : 0 }))
    .sort((one, other) => other.is_display - one.is_display)
}
