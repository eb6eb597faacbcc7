import { api } from '@/api'
import { containsAny, interruptedText, requestNetworkWords } from '@/api/failure-words'
import type { ApiError } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import type { StoryCharacter } from '@/components/creation/story/cast'
import { wordsOf } from '../../failed-generation'
import type { OutlinePlan } from './plan'

const asSent = (type: 'protagonist' | 'supporting') => (character: StoryCharacter) => ({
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

/** The characters first, then the texts. Characters that were taken before the texts were refused are not sent again. */
async function send(novel_id: string, plan: OutlinePlan): Promise<string> {
  const { cast, savedCharacters, background, plot, highlights, chapterCount } = plan
  const characters = [
    ...cast.protagonists.map(asSent('protagonist')),
    ...cast.supportings.map(asSent('supporting')),
  ].filter((character) => !savedCharacters.includes(JSON.stringify(character)))
  if (characters.length) {
    const reply = await api.saveCharacters({ novel_id, characters })
    if (!accepted(reply)) return `保存角色失败：${replyText(reply, '未知错误')}`
    savedCharacters.push(...characters.map((character) => JSON.stringify(character)))
  }
  const texts = { background, plot, highlights, first_chapter_required_characters: [] }
  const reply = await api.saveNewOutline({ novel_id, ...texts, chapter_count: chapterCount })
  return accepted(reply) ? '' : replyText(reply, '保存失败')
}

/** Resolves with why the service has not taken the outline, or with nothing. */
export const savePlan = (novelId: string, plan: OutlinePlan): Promise<string> =>
  send(novelId, plan).catch(({ message = '' }: ApiError) => {
    const isNetwork = containsAny(message.toLowerCase(), requestNetworkWords)
    return `保存失败：${isNetwork ? interruptedText : wordsOf(message, '未知错误')}`
  })
