import { Refusal, type Call } from '../core/call.ts'
import { picture } from '../core/pictures.ts'
import type { ImageTaskRow } from '../core/tables.ts'

/** Somebody whom the user may change: one on the way, or one that exists. */
export function ownCharacter({ store, user }: Call, id: unknown) {
  const character = store.characterDrafts[String(id)] ?? store.ocCharacters[String(id)]
  if (character?.user_id !== user.id) throw new Refusal('角色不存在或已被删除', 404)
  return character
}

export const paintPortrait = (call: Call, task: ImageTaskRow) =>
  picture(900, 1200, `${ownCharacter(call, task.subject_id).name}${task.id}`, 'portrait')
