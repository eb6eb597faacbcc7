import { computed, ref, type Ref } from 'vue'
import { api } from '@/api'
import type { Foreshadow } from '@/api/records/foreshadow'
import type { Novel } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSuccess, isSameId } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { usePagedList } from '@/composables/usePagedList'
import { reportOutcome } from '@/shell/report-outcome'
import { showActionConfirm, showPageAlert } from '../page-dialogs'
import { useEditing } from '../useEditing'

type ForeshadowForm = Pick<Foreshadow, 'name' | 'content' | 'progress' | 'status'>

/** The foreshadows (伏笔) of a novel: hints in the story that a later chapter has to resolve. */
export function useForeshadows(novel: Readonly<Ref<Novel | null>>) {
  const { rows, error, empty, ...list } = usePagedList<Foreshadow>(requestForeshadows, { pageSize: Infinity })

  async function requestForeshadows() {
    const reply = await api.getForeshadows(novel.value!.id)
    if (!reply.data) throw reply
    return reply
  }

  let lastReload: Promise<void> | undefined
  const reload = () => (lastReload = list.reload())

  /**
   * Reloads the list, because a chapter that was written meanwhile may have changed it. Does nothing if the user has
   * not opened the list yet.
   */
  function reloadIfLoaded() {
    if (lastReload) void reload()
  }

  const counts = computed(() => {
    const count = (status: string) => rows.value.filter((item) => item.status === status).length
    return { 全部: rows.value.length, 进行中: count('ongoing'), 已解决: count('resolved') }
  })

  const create = createOnceSender<ForeshadowForm & { novel_id: Id }, Foreshadow>({
    send: api.createForeshadow,
    existingRows: () => (rows.value.length || empty.value ? rows.value : null),
    loadRows: async () => ({ code: 200, data: readListPage<Foreshadow>(await requestForeshadows()).rows }),
    isCreatedFrom: (item, { name, content }) =>
      isSameTrimmed(item.name, name) && isSameTrimmed(item.content, content),
    confirmsCreation: isSuccess,
  })

  const { isEditorOpen, saving, saveAndReport } = useEditing(reload)
  /** The foreshadow that the user edits, as it was when the editor opened. A new one has no id. */
  const openedForeshadow = ref<Partial<Foreshadow>>({})
  /** The foreshadow that the user edits, with its newest stored values. They can change while the editor is open. */
  const editedForeshadow = computed(
    () => rows.value.find(({ id }) => isSameId(id, openedForeshadow.value.id)) ?? openedForeshadow.value,
  )

  function openEditor(item: Partial<Foreshadow> = {}) {
    openedForeshadow.value = item
    isEditorOpen.value = true
  }

  async function save(typed: ForeshadowForm, getMergedForm: () => ForeshadowForm) {
    if (!typed.name || !typed.content) return void showPageAlert('请填写伏笔名称和内容')
    const { id } = editedForeshadow.value
    const novel_id = novel.value!.id
    if (id === undefined) return saveAndReport(() => create({ ...typed, novel_id }))
    const update = () =>
      ensureReloaded().then(() => api.updateForeshadow({ ...getMergedForm(), id, novel_id }))
    async function checkStored() {
      await reload()
      const stored = rows.value.find((item) => isSameId(item.id, id))
      const fields = Object.entries(getMergedForm()) as [keyof ForeshadowForm, string][]
      return !error.value && fields.every(([field, text]) => isSameTrimmed(stored?.[field], text))
    }
    return saveAndReport(update, checkStored)
  }

  /**
   * Waits until the list of foreshadows is up to date. Saving a foreshadow also sends the fields that the user has
   * not changed, and outdated values would overwrite newer ones.
   */
  async function ensureReloaded() {
    await lastReload
    if (error.value) await reload()
    if (error.value) throw new Error(error.value)
  }

  const confirmAndDelete = (item: Foreshadow) =>
    showActionConfirm({
      title: '确认删除',
      content: '确定要删除这个伏笔吗？',
      async onConfirm() {
        const isGone = await reportOutcome(api.deleteForeshadow({ id: item.id }), {
          refusalText: '删除失败',
          noReplyText: '删除失败，请稍后重试',
          checkDone: () => list.isGoneAfterRefresh(item),
          showMessage: showPageAlert,
        })
        if (!isGone) return
        list.removeRow(item)
        void showPageAlert('删除成功')
        await reload()
      },
    })

  return {
    rows,
    error,
    empty,
    counts,
    isEditorOpen,
    editedForeshadow,
    saving,
    reload,
    reloadIfLoaded,
    openEditor,
    save,
    confirmAndDelete,
  }
}
