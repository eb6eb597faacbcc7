import { ref } from 'vue'
import { api } from '@/api'
import type { PlotLineKind, PlotLine } from '@/api/records/plot-line'
import type { Id } from '@/api/records/reply'
import { isSuccess, nestedReplyData, isSameId, listOrEmpty } from '@/api/replies'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { showNotice } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { askNoticeConfirm } from '../page-dialogs'
import { allKinds, lineKindInfo } from './line-kinds'

type Lines = Record<PlotLineKind, PlotLine[]>
type NewLine = Pick<PlotLine, 'name' | 'description'> & {
  novel_id: string
  line_type: PlotLineKind
  color: string
}

/** The plot lines of a novel. The timeline and the wizard for new chapters share this list. */
export function usePlotLines(novelId: string) {
  const lines = ref<Lines>({ main: [], branch: [], romance: [], faction: [] })
  const loaded = ref(false)
  /** Whether loading has failed and there are no older plot lines to show. */
  const failed = ref(false)
  const ifNewest = useNewestRequest()

  /** Resolves with true if the plot lines were loaded. Otherwise the old ones stay. */
  async function reload(): Promise<boolean> {
    const linesBefore = lines.value
    const reply = await ifNewest(api.getPlotLines(novelId).catch(() => null))
    if (reply === undefined) return false
    // A plot line was added or deleted while this request was running. The reply may not contain that change yet, so
    // load the list again.
    if (lines.value !== linesBefore) return reload()
    const hasSucceeded = isSuccess(reply)
    failed.value = !hasSucceeded && !allKinds.some((kind) => lines.value[kind].length)
    if (!hasSucceeded) return false
    // If a novel has no plot lines, the reply may contain no data.
    const data = reply?.data && nestedReplyData(reply)
    if (data)
      lines.value = Object.fromEntries(allKinds.map((kind) => [kind, listOrEmpty(data[kind])])) as Lines
    return (loaded.value = true)
  }

  const create = createOnceSender<NewLine, PlotLine>({
    send: api.createPlotLine,
    existingRows: () => (loaded.value ? allKinds.flatMap((kind) => lines.value[kind]) : null),
    async loadRows() {
      const reply = await api.getPlotLines(novelId)
      const data = nestedReplyData(reply)
      return { ...reply, data: allKinds.flatMap((kind) => listOrEmpty<PlotLine>(data[kind])) }
    },
    isCreatedFrom: (line, { name }) => isSameTrimmed(line.name, name),
  })

  /** The kind of the plot line that the user is adding. The dialog for it is open while this is set. */
  const newLineKind = ref<PlotLineKind>()
  const saving = ref(false)
  let resolveAdding: ((line: PlotLine | null) => void) | undefined

  /** Opens the dialog for a new plot line. Resolves with that line, or with null if the user closes the dialog. */
  function openPlotLineDialog(kind: PlotLineKind) {
    resolveAdding?.(null)
    newLineKind.value = kind
    return new Promise<PlotLine | null>((resolve) => (resolveAdding = resolve))
  }

  function closeNewLineDialog(line: PlotLine | null = null) {
    newLineKind.value = undefined
    resolveAdding?.(line)
    resolveAdding = undefined
  }

  async function saveNew({ name, description }: { name: string; description: string }) {
    const kind = newLineKind.value
    if (!kind || saving.value) return false
    if (!name) return void showToast('请输入线路名称')
    saving.value = true
    showLoading('创建中...')
    const body = { novel_id: novelId, line_type: kind, name, description, color: lineKindInfo[kind].color }
    const reply = await reportOutcome(create(body), {
      refusalText: '创建失败',
      noReplyText: '创建失败，请重试',
      isAccepted: (reply) => isSuccess(reply) && Boolean(reply.data),
    })
    hideLoading()
    saving.value = false
    const line = reply?.data
    if (!line) return
    lines.value = { ...lines.value, [kind]: [line, ...lines.value[kind]] }
    closeNewLineDialog(line)
    showNotice('创建成功')
    return true
  }

  /** Deletes a plot line if the user confirms it. Resolves with true if the line is gone. */
  async function confirmDeletePlotLine(kind: PlotLineKind, { id, name }: PlotLine): Promise<boolean> {
    const question = `确定要删除「${name}」吗？\n\n删除后将无法恢复，该线路的所有推进记录也将被删除。`
    if (!(await askNoticeConfirm('确认删除', question, '确定删除'))) return false
    showLoading('删除中...')
    const isGone = await reportOutcome(api.deletePlotLine({ plot_line_id: id }), {
      refusalText: '删除失败',
      noReplyText: '删除失败，请重试',
      checkDone: async () => (await reload()) && !find(kind, id),
      showMessage: (text) => showNotice(text, 'error'),
    })
    hideLoading()
    if (!isGone) return false
    lines.value = { ...lines.value, [kind]: lines.value[kind].filter((line) => !isSameId(line.id, id)) }
    showNotice('删除成功')
    return true
  }

  const find = (kind: PlotLineKind, id: Id) => lines.value[kind].find((line) => isSameId(line.id, id))

  return {
    lines,
    loaded,
    failed,
    reload,
    find,
    newLineKind,
    saving,
    openPlotLineDialog,
    closeNewLineDialog,
    saveNew,
    confirmDeletePlotLine,
  }
}
