import { api } from '@/api'
import type { NovelCharacter, PlannedCharacter } from '@/api/records/character'
import { isSuccess, recordOrEmpty } from '@/api/replies'
import { castIn, everyoneIn } from '@/components/cast/useCast'

/**
 * The outline and the characters that the novel already has. Saving a new plan replaces the outline, and updates the
 * characters whose names are also in the new plan.
 */
export interface ExistingPlan {
  outline: string
  characters: NovelCharacter[]
}

/**
 * Loads the existing outline and characters. Rejects if either cannot be loaded: if an empty plan were returned
 * instead, the app would replace the existing one without asking the user.
 */
export async function loadExistingPlan(novelId: string): Promise<ExistingPlan> {
  const [novelReply, castReply] = await Promise.all([
    api.getNovelDetail({ id: novelId }),
    api.getCharacters(novelId),
  ])
  const refusal = [novelReply, castReply].find((reply) => !isSuccess(reply))
  if (refusal) throw refusal
  const novelData = recordOrEmpty(novelReply.data)
  return {
    outline: recordOrEmpty(novelData.novel ?? novelData).outline || '',
    characters: everyoneIn(castIn(castReply.data)),
  }
}

export const findByName = ({ characters }: ExistingPlan, { name }: PlannedCharacter) =>
  characters.find((stored) => stored.name === name)

/** Returns a question that lists what would be replaced, or an empty string if the novel has nothing to replace. */
export function replacementQuestion(existingPlan: ExistingPlan, characters: PlannedCharacter[]) {
  const names = characters
    .filter((character) => findByName(existingPlan, character))
    .map(({ name }) => `“${name}”`)
  const replacements = [
    existingPlan.outline.trim() && '现有大纲将被新大纲替换',
    names.length && `同名角色${names.join('、')}将更新为新填写的内容，未填写的保持不变`,
  ].filter(Boolean)
  return replacements.length ? `${replacements.join('；')}。确定继续吗？` : ''
}
