import { api } from '@/api'
import type { NovelCharacter, PlannedCharacter } from '@/api/records/character'
import { isSuccess, recordOrEmpty } from '@/api/replies'
import { castIn, everyoneIn } from '@/components/cast/useCast'

/** What a novel has already, and a new outline would take the place of. */
export interface StoredPlan {
  outline: string
  characters: NovelCharacter[]
}

/** Rejects when it does not come: nothing is replaced unseen. */
export async function loadStoredPlan(novelId: string): Promise<StoredPlan> {
  const [novel, cast] = await Promise.all([api.getNovelDetail({ id: novelId }), api.getCharacters(novelId)])
  const refusal = [novel, cast].find((reply) => !isSuccess(reply))
  if (refusal) throw refusal
  const data = recordOrEmpty(novel.data)
  return {
    outline: recordOrEmpty(data.novel ?? data).outline || '',
    characters: everyoneIn(castIn(cast.data)),
  }
}

export const storedAs = ({ characters }: StoredPlan, { name }: PlannedCharacter) =>
  characters.find((stored) => stored.name === name)

/** Names what would be replaced; empty when nothing would. */
export function replacementQuestion(stored: StoredPlan, characters: PlannedCharacter[]) {
  const names = characters.filter((character) => storedAs(stored, character)).map(({ name }) => `“${name}”`)
  const replaced = [
    stored.outline.trim() && '现有大纲将被新大纲替换',
    names.length && `同名角色${names.join('、')}将更新为新填写的内容，未填写的保持不变`,
  ].filter(Boolean)
  return replaced.length ? `${replaced.join('；')}。确定继续吗？` : ''
}
