import { until, useTimeoutFn } from '@vueuse/core'
import { computed, onScopeDispose, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import type { ComicQueueItem } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { isSameId, recordOrEmpty, rowsOrEmpty } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'
import { callComicAction } from '../calls/comic-action'
import { reloadAfterChange } from '../calls/reload-after-change'
import { reportFullQueue } from '../calls/report-full-queue'
import type { Pages } from '../page-list/usePages'
import type { Shots } from '../shots/useShots'
import { useDrawnPictures } from './useDrawnPictures'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  shots: Shots
  showEditorMessage: (text: string) => void
}

type Row = ComicQueueItem & {
  /**
   * What the last loaded queue says about this picture: finished (with its image) or failed. Null if that queue does
   * not contain the picture. Missing while the picture is still being drawn.
   */
  listResult?: ImageResult | null
}
/** What the service reports about a picture that AI was asked to draw. */
interface ImageResult {
  /** `"success"` or `"failed"`. Any other value means that the picture is still being drawn. */
  status?: string
  image_url?: string
  shot_id?: Id | null
  error?: string
  /** The reason of a failure. Some replies of the service contain it in this field, others in `error`. */
  error_msg?: string
}

const isFinished = ({ status }: Row | ImageResult) => status === 'success' || status === 'failed'
export const isPartialEdit = ({ task_type }: Row) => Number(task_type) === 3
const includesRow = (rows: readonly Row[], name: 'render_id' | 'queue_id', item: Row) =>
  rows.some((row) => `${row[name]}` === `${item[name]}`)

/**
 * The queue: the pictures that AI is drawing or will draw next. Two polls keep it up to date: `listPoll` loads the
 * whole queue every 10 seconds, `resultPoll` checks every 3 seconds which pictures are finished.
 */
export function useQueue({ projectId, pages, shots, showEditorMessage }: Editor) {
  const list = shallowRef<Row[]>([])
  /** The ids of comic pictures that the user has just requested. `list`, the queue, may not contain them yet. */
  const requestedShotIds = reactive(new Set<string>())
  const { reloadPictures, markPicturesOutdated, reloadOutdatedPictures } = useDrawnPictures({
    projectId,
    pages,
    shots,
  })

  const callPolled = (action: string, fields: object = {}) =>
    callComicAction(action, { project_id: projectId.value, ...fields }, { polled: true })

  /**
   * The `render_id` of each picture that is finished or was removed from the queue. An older reply with the queue may
   * still contain such a picture, which is then ignored.
   */
  const finishedRenders = new Set<string>()
  function markFinished({ render_id }: Row) {
    if (render_id) finishedRenders.add(`${render_id}`)
  }
  const isRendering = (row: Row) =>
    Boolean(row.render_id) && !isFinished(row) && !finishedRenders.has(`${row.render_id}`)

  /** Whether the user was told that the queue is full. The next polls do not say it again. */
  let isFullQueueReported = false
  async function loadQueue() {
    try {
      const reply = await callPolled('list_generation_queue')
      isFullQueueReported = false
      return rowsOrEmpty<Row>(reply, 'queue')
    } catch (failure) {
      isFullQueueReported ||= reportFullQueue(failure)
      throw failure
    }
  }

  /** Increases each time the queue has been loaded, so that `reload` can wait for it. */
  const listLoadCount = ref(0)
  const listPoll = usePoll(
    async () => {
      const listed = await loadQueue()
      const unfinishedRows = listed.filter(
        (row) => !isFinished(row) && !finishedRenders.has(`${row.render_id}`),
      )
      // Pictures without a `render_id` are not checked by `resultPoll`. If such a picture has disappeared from the
      // queue, it may be finished, so load the pictures of the open page again.
      if (list.value.some((row) => !row.render_id && !includesRow(unfinishedRows, 'queue_id', row)))
        markPicturesOutdated()
      await reloadOutdatedPictures()
      return { listed, unfinishedRows }
    },
    {
      intervalMs: 10_000,
      handleReply({ listed, unfinishedRows }) {
        const unlistedRows = list.value.filter(
          (row) => isRendering(row) && !includesRow(unfinishedRows, 'render_id', row),
        )
        const listResultOf = ({ render_id }: Row) =>
          listed.find((row) => isSameId(row.render_id, render_id)) ?? null
        setRows([
          ...unfinishedRows,
          ...unlistedRows.map((row) => ({ ...row, listResult: listResultOf(row) })),
        ])
        listLoadCount.value++
        return !list.value.length
      },
    },
  )
  /** Resolves when the queue was loaded again, even if that takes several attempts. */
  async function reload() {
    void listPoll.start()
    if (listPoll.polling.value) await until(listLoadCount).changed()
  }
  // `reload` waits until `listLoadCount` changes. When the editor closes, the queue is no longer loaded, so change
  // the counter here to end the waiting.
  onScopeDispose(() => void listLoadCount.value++)
  watch(pages.isLoaded, () => void reload())
  function reloadWithPictures() {
    markPicturesOutdated()
    return reload()
  }
  // If the user left the editor right after requesting a picture, the service may not have listed it yet when the
  // editor opened again. So an empty queue is checked once more.
  useTimeoutFn(() => {
    if (pages.isLoaded.value && !list.value.length) void reloadWithPictures()
  }, 10_000)

  const resultPoll = usePoll(
    async () => {
      const render_ids = list.value.filter(isRendering).map(({ render_id }) => render_id)
      return recordOrEmpty((await callPolled('check_generate_status_batch', { render_ids }))?.results)
    },
    {
      delayMs: 3000,
      intervalMs: 3000,
      handleReply(results) {
        applyResults(results)
        return !list.value.some(isRendering)
      },
    },
  )
  function setRows(rows: Row[]) {
    list.value = rows
    if (rows.some(isRendering) && !resultPoll.polling.value) void resultPoll.start()
  }

  /** Shows the finished pictures on the comic page, and marks the rows of failed ones. */
  function applyResults(results: Record<string, ImageResult | undefined>) {
    const polledResult = ({ render_id }: Row) => results[`${render_id}`]
    const resultOf = (row: Row) =>
      [polledResult(row), row.listResult].find((result) => result && isFinished(result))
    // If neither the loaded queue nor the check for finished pictures contains a picture, it was removed from the
    // queue. Nothing more will arrive for it, so stop waiting. This does not apply to a picture that is "pending": it
    // is drawn outside of the queue, and the service may not mention it until it is finished.
    const wasRemoved = (row: Row) => row.status !== 'pending' && row.listResult === null && !polledResult(row)
    const hasEnded = (row: Row) => Boolean(resultOf(row)) || wasRemoved(row)
    const endedRows = list.value.filter((row) => isRendering(row) && hasEnded(row))
    if (!endedRows.length) return

    const succeededRows = endedRows.filter((row) => resultOf(row)?.status === 'success')
    const failedRows = endedRows
      .filter((row) => resultOf(row)?.status === 'failed')
      .map((row) => ({
        ...row,
        status: 'failed',
        status_label: '失败',
        error_msg: resultOf(row)!.error || resultOf(row)!.error_msg || '未知错误',
      }))
    endedRows.forEach(markFinished)
    for (const row of succeededRows) {
      const { image_url, ...drawn } = resultOf(row)!
      const shot_id = drawn.shot_id || row.shot_id!
      shots.bumpImageVersion(shot_id)
      shots.updateShotImage({ id: shot_id, shot_image_url: image_url, generated_image_url: image_url })
    }
    setRows([...list.value.filter((row) => !endedRows.includes(row)), ...failedRows])
    // If the pictures cannot be reloaded now, they are reloaded the next time the queue is loaded.
    reloadPictures().catch(() => {})

    if (failedRows[0]) showEditorMessage(`生成失败：${failedRows[0].error_msg}`)
    else if (succeededRows.length && !list.value.some(isRendering)) showEditorMessage('生成完成')
    else if (succeededRows.some(isPartialEdit)) showEditorMessage('局部编辑完成')
  }

  /** Adds a picture that was just requested, because the service may not list it yet. */
  function add(row: ComicQueueItem) {
    if (!includesRow(list.value, 'render_id', row)) setRows([...list.value, row])
  }

  const removingIds = new Set<string>()
  async function remove(item: Row) {
    const { queue_id } = item
    if (removingIds.has(`${queue_id}`)) return
    removingIds.add(`${queue_id}`)
    const removal = callComicAction('remove_generation_queue', { project_id: projectId.value, queue_id })
    const isStillQueued = (row: Row) => isSameId(row.queue_id, queue_id) && row.listResult !== null
    try {
      await reloadAfterChange(
        removal.then(() => markFinished(item)),
        reloadWithPictures,
        () => !list.value.some(isStillQueued),
      )
    } catch (failure) {
      showEditorMessage((failure as Error).message)
    }
    removingIds.delete(`${queue_id}`)
  }

  const idsOf = (name: 'shot_id' | 'page_id' | 'scene_id') =>
    computed(() => {
      const ids = list.value.filter((item) => !isFinished(item)).map((item) => item[name])
      return new Set(ids.filter((id) => Number(id)).map(String))
    })
  const busyIds = { shots: idsOf('shot_id'), pages: idsOf('page_id'), scenes: idsOf('scene_id') }
  const isShotQueued = (shot: Id) => busyIds.shots.value.has(`${shot}`)

  return {
    list,
    requestedShotIds,
    add,
    remove,
    reload,
    reloadWithPictures,
    isShotQueued,
    isShotBusy: (id: Id) => isShotQueued(id) || requestedShotIds.has(`${id}`),
    isPageBusy: (id: Id) => busyIds.pages.value.has(`${id}`),
    hasPendingGeneration: computed(
      () => Object.values(busyIds).some(({ value }) => value.size > 0) || requestedShotIds.size > 0,
    ),
  }
}

export type Queue = ReturnType<typeof useQueue>
