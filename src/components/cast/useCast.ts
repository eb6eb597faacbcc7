import { ref } from 'vue'
import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import type { NovelCharacter } from '@/api/records/character'
import type { Id } from '@/api/records/reply'
import { isSuccess, findRows, isSameId, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'

export type CastRole = 'protagonist' | 'supporting'
export type Cast = Record<CastRole, NovelCharacter[]>

export function castIn(data: unknown): Cast {
  const { protagonists, supportings } = recordOrEmpty(data)
  const all = findRows<NovelCharacter>(data)
  return {
    protagonist: named(all ? all.filter(({ type }) => type === 'protagonist') : listOrEmpty(protagonists)),
    supporting: named(all ? all.filter(({ type }) => type !== 'protagonist') : listOrEmpty(supportings)),
  }
}
/** The service knows characters without a name. */
const named = (characters: NovelCharacter[]) =>
  characters.map((character) => ({ ...character, name: character.name ?? '' }))
export const everyoneIn = ({ protagonist, supporting }: Cast) => [...protagonist, ...supporting]

/** Whom the service knows in a work. A reply that names nobody changes nothing, unless it counts as a failure. */
export function useCast(workId: string, { hasCome: isUsableReply = isSuccess } = {}) {
  const cast = ref<Cast>({ protagonist: [], supporting: [] })
  const loaded = ref(false)
  const loading = ref(false)
  const failure = ref('')
  const newest = useNewestRequest()

  /** True when they have come; those that are there stay until then. */
  async function reload(): Promise<boolean> {
    loading.value = true
    const reply = await newest(outcomeOf(api.getCharacters(workId)))
    if (reply === undefined) return false
    loading.value = false
    failure.value = isUsableReply(reply) ? '' : refusalReason(isSuccess(reply) ? null : reply, '加载失败')
    if (failure.value) return false
    if (reply.data) cast.value = castIn(reply.data)
    return (loaded.value = true)
  }

  /** Null while that is not known. */
  const everyone = () => (loaded.value ? everyoneIn(cast.value) : null)

  /** Resolves with nothing while the character is still there. */
  const deleteCharacter = (character_id: Id, change: OutcomeOptions) =>
    reportOutcome(api.deleteNovelCharacter({ character_id }), {
      ...change,
      checkDone: async () =>
        (await reload()) && everyoneIn(cast.value).every(({ id }) => !isSameId(id, character_id)),
    })

  return { cast, everyone, loaded, loading, failure, reload, deleteCharacter }
}

/** Resolves with nothing unless it was taken away. */
export const deleteLatestMemory = (character_id: Id, showMessage: OutcomeOptions['showMessage']) =>
  reportOutcome(api.deleteLatestMemory({ character_id }), {
    refusalText: '删除失败',
    // The next try would take an older one as well.
    checkDone: async () => undefined,
    unknownOutcomeText: '网络中断，最新记忆可能已删除，请勿重复操作',
    showMessage,
  })

/** Pages set the list of consequences off as they like. */
export const removalQuestion = (name: string, gap = '') => `确定要删除角色"${name}"吗？

⚠️ 重要提醒：
删除角色是不可逆操作，一旦删除将会对以下内容产生不可估量的后果影响：${gap}
• 与该角色相关的所有关系将被删除
• 该角色在已生成章节中的内容可能出现不一致
• 涉及该角色的剧情线索可能断裂
• 大纲中该角色的设定将失效

请谨慎操作，确认要继续删除吗？`
