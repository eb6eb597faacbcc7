import { ref } from 'vue'
import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import type { NovelCharacter } from '@/api/records/character'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, findRows, isSameId, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'

export type CastRole = 'protagonist' | 'supporting'
export type Cast = Record<CastRole, NovelCharacter[]>

export function castIn(data: unknown): Cast {
  const { protagonists, supportings } = recordOrEmpty(data)
  const all = findRows<NovelCharacter>(data)
  return {
    protagonist: fillNames(
      all ? all.filter(({ type }) => type === 'protagonist') : listOrEmpty(protagonists),
    ),
    supporting: fillNames(all ? all.filter(({ type }) => type !== 'protagonist') : listOrEmpty(supportings)),
  }
}
/** The service allows characters without a name. Their name becomes an empty text. */
const fillNames = (characters: NovelCharacter[]) =>
  characters.map((character) => ({ ...character, name: character.name ?? '' }))
export const everyoneIn = ({ protagonist, supporting }: Cast) => [...protagonist, ...supporting]

/**
 * Loads the characters of a novel or story. A successful reply without data leaves the list unchanged. To count it as
 * a failure instead, pass `isUsableReply`.
 */
export function useCast(
  workId: string,
  { isUsableReply = isSuccess }: { isUsableReply?: (reply: ApiReply) => boolean } = {},
) {
  const cast = ref<Cast>({ protagonist: [], supporting: [] })
  const loaded = ref(false)
  const loading = ref(false)
  const failure = ref('')
  const ifNewest = useNewestRequest()

  /** Resolves with true if the characters were loaded. After a failure the old list stays. */
  async function reload(): Promise<boolean> {
    loading.value = true
    const reply = await ifNewest(outcomeOf(api.getCharacters(workId)))
    if (reply === undefined) return false
    loading.value = false
    failure.value = isUsableReply(reply) ? '' : refusalReason(isSuccess(reply) ? null : reply, '加载失败')
    if (failure.value) return false
    if (reply.data) cast.value = castIn(reply.data)
    return (loaded.value = true)
  }

  const loadedCharacters = () => (loaded.value ? everyoneIn(cast.value) : null)

  /** Resolves with undefined if the character was not deleted. The user has then been told why. */
  const deleteCharacter = (character_id: Id, outcomeOptions: OutcomeOptions) =>
    reportOutcome(api.deleteNovelCharacter({ character_id }), {
      ...outcomeOptions,
      checkDone: async () =>
        (await reload()) && everyoneIn(cast.value).every(({ id }) => !isSameId(id, character_id)),
    })

  return { cast, loadedCharacters, loaded, loading, failure, reload, deleteCharacter }
}

/**
 * Deletes the latest memory of a character: what AI remembers of the events that the character has just experienced.
 * Resolves with undefined unless the service confirms the deletion.
 */
export const deleteLatestMemory = (character_id: Id, showMessage: OutcomeOptions['showMessage']) =>
  reportOutcome(api.deleteLatestMemory({ character_id }), {
    refusalText: '删除失败',
    // Each call deletes the newest event that AI remembers about the character. If the reply was lost, the event may
    // be deleted already, and another call would delete the event before it. So the user is told not to try again.
    checkDone: async () => undefined,
    unknownOutcomeText: '网络中断，最新记忆可能已删除，请勿重复操作',
    showMessage,
  })

/**
 * Returns the question that is asked before a character is deleted. If `gap` is a line break, an empty line separates
 * the list of consequences from the text above it.
 */
export const removalQuestion = (name: string, gap = '') => `确定要删除角色"${name}"吗？

⚠️ 重要提醒：
删除角色是不可逆操作，一旦删除将会对以下内容产生不可估量的后果影响：${gap}
• 与该角色相关的所有关系将被删除
• 该角色在已生成章节中的内容可能出现不一致
• 涉及该角色的剧情线索可能断裂
• 大纲中该角色的设定将失效

请谨慎操作，确认要继续删除吗？`
