import { computed, ref, type Ref } from 'vue'
import { api } from '@/api'
import type { NovelCharacter } from '@/api/records/character'
import type { Novel } from '@/api/records/novel'
import { accepted, findList, listIn, recordIn, replyText } from '@/api/replies'
import { useNewest } from '@/composables/useNewest'
import { showPageToast } from '@/shell/dialogs'
import { showActionConfirm } from '../page-dialogs'
import { parseOutlineCharacters, withOutline } from './outline-characters'

export type CastRole = 'protagonist' | 'supporting'

const consequences = [
  '⚠️ 重要提醒：',
  '删除角色是不可逆操作，一旦删除将会对以下内容产生不可估量的后果影响：',
  '• 与该角色相关的所有关系将被删除',
  '• 该角色在已生成章节中的内容可能出现不一致',
  '• 涉及该角色的剧情线索可能断裂',
  '• 大纲中该角色的设定将失效',
].join('\n')

/** Who is in the novel: whom the service knows, and on the page also those that only an old outline names. */
export function useCharacters(novelId: string, novel: Readonly<Ref<Novel | null>>) {
  const stored = ref<Record<CastRole, NovelCharacter[]>>({ protagonist: [], supporting: [] })
  const loaded = ref(false)
  const loading = ref(false)
  const failure = ref('')
  const newest = useNewest()

  const cast = computed(() => {
    const found = parseOutlineCharacters(novel.value?.outline ?? '')
    return {
      protagonist: withOutline(stored.value.protagonist, found.protagonists),
      supporting: withOutline(stored.value.supporting, found.supporting),
    }
  })

  /** True when they have come; those that are there stay until then. */
  async function reload(): Promise<boolean> {
    loading.value = true
    const reply = await newest(api.getCharacters(novelId).catch(() => null))
    if (reply === undefined) return false
    loading.value = false
    failure.value =
      accepted(reply) && reply?.data ? '' : replyText(accepted(reply) ? null : reply, '加载失败')
    if (failure.value) return false
    const { list, protagonists, supportings } = recordIn(reply?.data)
    const all = findList<NovelCharacter>(list ?? reply?.data)
    stored.value = {
      protagonist: all ? all.filter(({ type }) => type === 'protagonist') : listIn(protagonists),
      supporting: all ? all.filter(({ type }) => type !== 'protagonist') : listIn(supportings),
    }
    return (loaded.value = true)
  }

  const remove = ({ id, name }: NovelCharacter) =>
    showActionConfirm({
      title: '确认删除',
      content: `确定要删除角色"${name}"吗？\n\n${consequences}\n\n请谨慎操作，确认要继续删除吗？`,
      async onConfirm() {
        if (id === null)
          return showPageToast('该角色是从大纲自动生成的，尚未保存到数据库，无法删除。', 'info')
        const reply = await api.deleteNovelCharacter({ character_id: id }).catch(() => undefined)
        if (!accepted(reply))
          return showPageToast(reply ? replyText(reply, '删除失败') : '删除失败，请重试', 'error')
        showPageToast('删除成功')
        await reload()
      },
    })

  return { stored, cast, loaded, loading, failure, reload, remove }
}
