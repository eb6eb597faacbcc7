import { computed, ref } from 'vue'
import { api } from '@/api'
import type { Foreshadow } from '@/api/records/foreshadow'
import { accepted, replyText } from '@/api/replies'
import { useNewest } from '@/composables/useNewest'
import { showActionConfirm, showPageAlert } from '../page-dialogs'
import { useEditing } from '../useEditing'
import type { NovelWorkspace } from '../useNovel'

type ForeshadowForm = Pick<Foreshadow, 'name' | 'content' | 'progress' | 'status'>

export function useForeshadows({ novel }: NovelWorkspace) {
  const items = ref<Foreshadow[]>([])
  const loading = ref(false)
  /** Nothing has arrived yet, so that an empty list says nothing. */
  const failed = ref(false)
  const newest = useNewest()

  const { editing, saving, send } = useEditing(load)
  /** Without an id a new one. */
  const edited = ref<Partial<Foreshadow>>({})

  const counts = computed(() => {
    const count = (status: string) => items.value.filter((item) => item.status === status).length
    return { 全部: items.value.length, 进行中: count('ongoing'), 已解决: count('resolved') }
  })

  async function load() {
    if (!novel.value?.id) return
    loading.value = true
    const reply = await newest(api.getForeshadows(novel.value.id).catch(() => null))
    if (reply === undefined) return
    loading.value = false
    const arrived = accepted(reply) && reply?.data
    if (arrived) items.value = reply.data.list ?? []
    failed.value = !arrived && !items.value.length
  }

  function edit(item: Partial<Foreshadow> = {}) {
    edited.value = item
    editing.value = true
  }

  function save(form: ForeshadowForm) {
    if (!form.name || !form.content) return showPageAlert('请填写伏笔名称和内容')
    const { id } = edited.value
    const body = { ...form, novel_id: novel.value!.id }
    return send(() => (id === undefined ? api.createForeshadow(body) : api.updateForeshadow({ ...body, id })))
  }

  const remove = ({ id }: Foreshadow) =>
    showActionConfirm({
      title: '确认删除',
      content: '确定要删除这个伏笔吗？',
      async onConfirm() {
        const reply = await api.deleteForeshadow({ id }).catch(() => null)
        if (!reply) return showPageAlert('删除失败，请稍后重试')
        if (!accepted(reply)) return showPageAlert(replyText(reply, '删除失败'))
        items.value = items.value.filter((item) => item.id !== id)
        void showPageAlert('删除成功')
        await load()
      },
    })

  return { items, loading, failed, counts, editing, edited, saving, load, edit, save, remove }
}

export type Foreshadows = ReturnType<typeof useForeshadows>
