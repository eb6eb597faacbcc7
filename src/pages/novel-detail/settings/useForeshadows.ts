import { computed, ref } from 'vue'
import { api } from '@/api'
import type { Foreshadow } from '@/api/records/foreshadow'
import { accepted, replyText } from '@/api/replies'
import { useNewest } from '@/composables/useNewest'
import { askNoticeConfirm, showPageAlert } from '../page-dialogs'
import type { NovelWorkspace } from '../useNovel'

export type ForeshadowForm = Pick<Foreshadow, 'name' | 'content' | 'status'> & { progress: string }

export function useForeshadows({ novel }: NovelWorkspace) {
  const foreshadows = ref<Foreshadow[]>([])
  const loading = ref(false)
  /** The item in the dialog; without an id a new one. */
  const edited = ref<(ForeshadowForm & { id?: Foreshadow['id'] }) | null>(null)
  const saving = ref(false)
  const newest = useNewest()

  const counts = computed(() => {
    const of = (status: string) => foreshadows.value.filter((item) => item.status === status).length
    return [
      ['全部', foreshadows.value.length],
      ['进行中', of('ongoing')],
      ['已解决', of('resolved')],
    ] as const
  })

  async function load() {
    if (!novel.value?.id) return
    loading.value = true
    const reply = await newest(api.getForeshadows(novel.value.id).catch(() => null))
    if (reply === undefined) return
    if (accepted(reply) && reply?.data) foreshadows.value = reply.data.list ?? []
    loading.value = false
  }

  const add = () => (edited.value = { name: '', content: '', progress: '', status: 'ongoing' })
  const edit = ({ id, name, content, progress = '', status }: Foreshadow) =>
    (edited.value = { id, name, content, progress, status })

  async function save(form: ForeshadowForm) {
    if (saving.value) return
    if (!form.name || !form.content) return showPageAlert('请填写伏笔名称和内容')
    saving.value = true
    const id = edited.value?.id
    const body = { ...form, novel_id: novel.value!.id }
    try {
      const reply = await (id === undefined
        ? api.createForeshadow(body)
        : api.updateForeshadow({ ...body, id }))
      if (!accepted(reply)) return showPageAlert(replyText(reply, '保存失败'))
      edited.value = null
      void showPageAlert('保存成功')
      await load()
    } catch {
      void showPageAlert('保存失败，请稍后重试')
    } finally {
      saving.value = false
    }
  }

  async function remove({ id }: Foreshadow) {
    if (!(await askNoticeConfirm('确认删除', '确定要删除这个伏笔吗？'))) return
    try {
      const reply = await api.deleteForeshadow({ id })
      if (!accepted(reply)) return showPageAlert(replyText(reply, '删除失败'))
      void showPageAlert('删除成功')
      await load()
    } catch {
      void showPageAlert('删除失败，请稍后重试')
    }
  }

  return { foreshadows, loading, counts, edited, saving, load, add, edit, save, remove }
}
