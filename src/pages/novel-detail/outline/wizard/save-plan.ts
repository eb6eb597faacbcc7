import { api } from '@/api'
import { isOutcomeUnknown } from '@/api/outcomes'
import { containsAny, interruptedText, requestNetworkKeywords } from '@/api/failure-keywords'
import type { PlannedCharacter } from '@/api/records/character'
import { isSuccess, replyText } from '@/api/replies'
import { readableMessage } from '../../failed-generation'
import type { OutlinePlan } from './plan'
import { loadStoredPlan, replacementQuestion, storedAs } from './stored-plan'

/** Also where nobody has said so. */
const isStored = (novelId: string, texts: string[]) =>
  loadStoredPlan(novelId).then(
    ({ outline }) => texts.every((text) => outline.includes(text.trim())),
    () => false,
  )

/** Whether what the question names may be replaced. */
type MayReplace = (question: string) => Promise<boolean>

const asSent = (type: 'protagonist' | 'supporting') => (character: PlannedCharacter) => ({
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

/** Also of a list. */
const isFilled = (value: unknown) => Boolean(value && String(value).trim())

/** What its author has left empty stays as the service has it. */
function filledFrom(stored: Record<string, any> | undefined, character: Record<string, unknown>) {
  const fields = Object.entries(character).map(([field, value]) => [
    field,
    isFilled(value) ? value : stored?.[field] || value,
  ])
  return Object.fromEntries(fields)
}

/**
 * The characters first, then the texts. Characters that were taken before the texts were refused are not sent again.
 * Null when the author would rather keep what is there.
 */
async function send(novel_id: string, plan: OutlinePlan, mayReplace: MayReplace): Promise<string | null> {
  const { cast, savedCharacters, background, plot, highlights, chapterCount } = plan
  const characters = [
    ...cast.protagonists.map(asSent('protagonist')),
    ...cast.supportings.map(asSent('supporting')),
  ].filter((character) => !savedCharacters.includes(JSON.stringify(character)))

  const stored = await loadStoredPlan(novel_id)
  const question = replacementQuestion(stored, characters)
  if (question && !(await mayReplace(question))) return null

  if (characters.length) {
    const filled = characters.map((character) => filledFrom(storedAs(stored, character), character))
    const reply = await api.saveCharacters({ novel_id, characters: filled })
    if (!isSuccess(reply)) return `保存角色失败：${replyText(reply, '未知错误')}`
    savedCharacters.push(...characters.map((character) => JSON.stringify(character)))
  }

  const texts = { background, plot, highlights }
  const body = { novel_id, ...texts, first_chapter_required_characters: [], chapter_count: chapterCount }
  const reply = await api.saveNewOutline(body).catch(async (failure) => {
    if (isOutcomeUnknown(failure) && (await isStored(novel_id, Object.values(texts)))) return { code: 200 }
    throw failure
  })
  return isSuccess(reply) ? '' : replyText(reply, '保存失败')
}

/** Resolves with why the service has not taken the outline; with nothing when it has. */
export const savePlan = (novelId: string, plan: OutlinePlan, mayReplace: MayReplace) =>
  send(novelId, plan, mayReplace).catch((failure) => {
    const message = replyText(failure, '')
    const isNetwork = containsAny(message.toLowerCase(), requestNetworkKeywords)
    return `保存失败：${isNetwork ? interruptedText : readableMessage(message, '未知错误')}`
  })
