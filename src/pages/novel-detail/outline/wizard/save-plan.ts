import { api } from '@/api'
import { isOutcomeUnknown } from '@/api/outcomes'
import { containsAny, GENERATION_INTERRUPT_TEXT, requestNetworkKeywords } from '@/api/failure-keywords'
import type { PlannedCharacter } from '@/api/records/character'
import { isSuccess, replyText } from '@/api/replies'
import { readableMessage } from '../../failed-generation'
import { markSectionsReplaced } from '../section-drafts'
import type { OutlinePlan } from './plan'
import { loadExistingPlan, replacementQuestion, findByName } from './existing-plan'

/**
 * Returns true if the outline on the service contains all `texts`. Used when the reply to saving the outline was
 * lost.
 */
const isOutlineSaved = (novelId: string, texts: string[]) =>
  loadExistingPlan(novelId).then(
    ({ outline }) => texts.every((text) => outline.includes(text.trim())),
    () => false,
  )

/** Asks the user whether the existing outline and characters may be replaced. */
type ConfirmReplacement = (question: string) => Promise<boolean>

const toCharacterRecord = (type: 'protagonist' | 'supporting') => (character: PlannedCharacter) => ({
  name: character.name ?? '',
  gender: character.gender ?? '',
  age: character.age ?? '',
  personality: character.personality ?? '',
  identity: character.identity ?? '',
  biography: character.biography ?? '',
  type,
  relationships: character.relationships ?? null,
  initial_relations: character.initial_relations ?? '',
  exit_chapter: character.exit_chapter ?? null,
  current_status: character.current_status ?? '',
  is_required_next: character.is_required_next ?? 0,
  status_origin: character.status_origin ?? '',
})

/** Lists without entries count as empty, and so do texts that consist of spaces. */
const isFilled = (value: unknown) => Boolean(value && String(value).trim())

/** Replaces empty fields of a character by their stored values, so that saving the character does not delete them. */
function fillEmptyFields(stored: Record<string, any> | undefined, character: Record<string, unknown>) {
  const fields = Object.entries(character).map(([field, value]) => [
    field,
    isFilled(value) ? value : stored?.[field] || value,
  ])
  return Object.fromEntries(fields)
}

/**
 * Saves the characters first, then the outline. Characters that were saved by an earlier attempt are not sent again.
 *
 * Resolves with an empty string after a success, with the reason if the service refuses, and with null if the user
 * has not agreed to replace the existing outline or characters.
 */
async function savePlanOrThrow(
  novel_id: string,
  plan: OutlinePlan,
  confirmReplacement: ConfirmReplacement,
): Promise<string | null> {
  const { cast, savedCharacters, background, plot, highlights, chapterCount } = plan
  const characters = [
    ...cast.protagonists.map(toCharacterRecord('protagonist')),
    ...cast.supportings.map(toCharacterRecord('supporting')),
  ].filter((character) => !savedCharacters.includes(JSON.stringify(character)))

  const existingPlan = await loadExistingPlan(novel_id)
  const question = replacementQuestion(existingPlan, characters)
  if (question && !(await confirmReplacement(question))) return null

  if (characters.length) {
    const completedCharacters = characters.map((character) =>
      fillEmptyFields(findByName(existingPlan, character), character),
    )
    const reply = await api.saveCharacters({ novel_id, characters: completedCharacters })
    if (!isSuccess(reply)) return `保存角色失败：${replyText(reply, '未知错误')}`
    savedCharacters.push(...characters.map((character) => JSON.stringify(character)))
  }

  markSectionsReplaced(novel_id)
  const texts = { background, plot, highlights }
  const body = { novel_id, ...texts, first_chapter_required_characters: [], chapter_count: chapterCount }
  const reply = await api.saveNewOutline(body).catch(async (failure) => {
    if (isOutcomeUnknown(failure) && (await isOutlineSaved(novel_id, Object.values(texts))))
      return { code: 200 }
    throw failure
  })
  return isSuccess(reply) ? '' : replyText(reply, '保存失败')
}

/** Saves the outline. Resolves with the result of `savePlanOrThrow`, or with an error text for the user if a request fails. */
export const savePlan = (novelId: string, plan: OutlinePlan, confirmReplacement: ConfirmReplacement) =>
  savePlanOrThrow(novelId, plan, confirmReplacement).catch((failure) => {
    const message = replyText(failure, '')
    const isNetwork = containsAny(message.toLowerCase(), requestNetworkKeywords)
    return `保存失败：${isNetwork ? GENERATION_INTERRUPT_TEXT : readableMessage(message, '未知错误')}`
  })
