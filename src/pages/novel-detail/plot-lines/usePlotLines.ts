import { ref } from 'vue'
import { api } from '@/api'
import type { PlotLineKind, PlotLine } from '@/api/records/plot-line'
import type { Id } from '@/api/records/reply'
import { isSuccess, nestedReplyData, isSameId, listOrEmpty } from '@/api/replies'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { showNotice } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { showPageConfirm } from '../page-dialogs'
import { allKinds, lineKinds } from './line-kinds'

type Lines = Record<PlotLineKind, PlotLine[]>
type NewLine = Pick<PlotLine, 'name' | 'description'> & {
  novel_id: string
  line_type: PlotLineKind
  color: string
}

/** The threads of the novel's story: one list for all who show or choose them. */
export function usePlotLines(novelId: string) {
  const lines = ref<Lines>({ main: [], branch: [], romance: [], faction: [] })
  const loaded = ref(false)
  /** They did not come, and none are there. */
  const failed = ref(false)
  const newest = useNewestRequest()

  /** True when they have come; what is there stays until then. */
  async function reload(): Promise<boolean> {
    const shown = lines.value
    const reply = await newest(api.getPlotLines(novelId).catch(() => null))
    if (reply === undefined) return false
    // The reply knows nothing of a line that was added or deleted meanwhile.
    if (lines.value !== shown) return reload()
    const hasCome = isSuccess(reply)
    failed.value = !hasCome && !allKinds.some((kind) => lines.value[kind].length)
    if (!hasCome) return false
    // Of a novel without any it may say nothing.
    const data = reply?.data && nestedReplyData(reply)
    if (data)
      lines.value = Object.fromEntries(allKinds.map((kind) => [kind, listOrEmpty(data[kind])])) as Lines
    return (loaded.value = true)
  }

  const create = sendOnce<NewLine, PlotLine>({
    send: api.createPlotLine,
    existingRows: () => (loaded.value ? allKinds.flatMap((kind) => lines.value[kind]) : null),
    async loadRows() {
      const reply = await api.getPlotLines(novelId)
      const data = nestedReplyData(reply)
      return { ...reply, data: allKinds.flatMap((kind) => listOrEmpty<PlotLine>(data[kind])) }
    },
    isCreatedFrom: (line, { name }) => isSameTitle(line.name, name),
  })

  /** The kind of line that is being added. */
  const adding = ref<PlotLineKind>()
  const saving = ref(false)
  let answer: ((line: PlotLine | null) => void) | undefined

  /** Resolves with the new line, or with null when the author changed their mind. */
  function add(kind: PlotLineKind) {
    answer?.(null)
    adding.value = kind
    return new Promise<PlotLine | null>((resolve) => (answer = resolve))
  }

  function leaveAdding(line: PlotLine | null = null) {
    adding.value = undefined
    answer?.(line)
    answer = undefined
  }

  /** True once the service has taken it. */
  async function saveNew({ name, description }: { name: string; description: string }) {
    const kind = adding.value
    if (!kind || saving.value) return false
    if (!name) return void showToast('请输入线路名称')
    saving.value = true
    showLoading('创建中...')
    const body = { novel_id: novelId, line_type: kind, name, description, color: lineKinds[kind].color }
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
    leaveAdding(line)
    showNotice('创建成功')
    return true
  }

  /** True when the line is gone. */
  async function remove(kind: PlotLineKind, { id, name }: PlotLine): Promise<boolean> {
    const question = `确定要删除「${name}」吗？\n\n删除后将无法恢复，该线路的所有推进记录也将被删除。`
    if (!(await showPageConfirm('确认删除', question, '确定删除'))) return false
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

  return { lines, loaded, failed, reload, find, adding, saving, add, leaveAdding, saveNew, remove }
}
