import { until, useTimeoutFn } from '@vueuse/core'
import { computed, onScopeDispose, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import type { ComicQueueItem } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { isSameId, recordOrEmpty, rowsOrEmpty } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'
import { callComicAction } from '../calls/comic-action'
import { makeChange } from '../calls/make-change'
import type { Pages } from '../page-list/usePages'
import type { Shots } from '../shots/useShots'
import { useDrawnPictures } from './useDrawnPictures'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  shots: Shots
  showMessage: (text: string) => void
}

type Row = ComicQueueItem & {
  /**
   * As the list has it once it is over. Null when it names it no more: then it was taken out, unless something is known of
   * its picture.
   */
  listed?: Drawing | null
}
/** What the service knows of one picture. */
interface Drawing {
  /** "success" or "failed"; anything else while it is being drawn. */
  status?: string
  image_url?: string
  shot_id?: Id | null
  error?: string
  /** The same in the list. */
  error_msg?: string
}

const isOver = ({ status }: Row | Drawing) => status === 'success' || status === 'failed'
export const isLocalEdit = ({ task_type }: Row) => Number(task_type) === 3
const isIn = (rows: readonly Row[], name: 'render_id' | 'queue_id', item: Row) =>
  rows.some((row) => `${row[name]}` === `${item[name]}`)

/** The pictures that are being drawn, and what has to wait for them. */
export function useQueue({ projectId, pages, shots, showMessage }: Editor) {
  const list = shallowRef<Row[]>([])
  /** Shots whose picture is being ordered, until the queue was asked for it. */
  const requestedShots = reactive(new Set<string>())
  const { showDrawn, fallBehind, catchUp } = useDrawnPictures({ projectId, pages, shots })

  const poll = (action: string, fields: object = {}) =>
    callComicAction(action, { project_id: projectId.value, ...fields }, { polled: true })

  /** Renders that were seen to their end: a list that was asked for earlier knows nothing of it. */
  const ended = new Set<string>()
  const end = ({ render_id }: Row) => void (render_id && ended.add(`${render_id}`))
  const isDrawn = (row: Row) => Boolean(row.render_id) && !isOver(row) && !ended.has(`${row.render_id}`)

  const listings = ref(0)
  const listing = usePoll(
    async () => {
      const listed = rowsOrEmpty<Row>(await poll('list_generation_queue'), 'queue')
      const waiting = listed.filter((row) => !isOver(row) && !ended.has(`${row.render_id}`))
      // Of these nothing can be asked but the shot itself.
      if (list.value.some((row) => !row.render_id && !isIn(waiting, 'queue_id', row))) fallBehind()
      await catchUp()
      return { listed, waiting }
    },
    {
      intervalMs: 10_000,
      isDone({ listed, waiting }) {
        const ending = list.value.filter((row) => isDrawn(row) && !isIn(waiting, 'render_id', row))
        const listedAs = ({ render_id }: Row) =>
          listed.find((row) => isSameId(row.render_id, render_id)) ?? null
        show([...waiting, ...ending.map((row) => ({ ...row, listed: listedAs(row) }))])
        listings.value++
        return !list.value.length
      },
    },
  )
  /** Resolves once the service has told what waits by now, however long that takes. */
  async function reload() {
    void listing.start()
    if (listing.polling.value) await until(listings).changed()
  }
  // Nothing is listed for a closed editor, and what waits for it goes on.
  onScopeDispose(() => void listings.value++)
  watch(pages.isLoaded, () => void reload())
  /** The same, with the pictures of the open page. */
  function reloadWithImages() {
    fallBehind()
    return reload()
  }
  // What was ordered just before the editor was left may arrive once it is open again.
  useTimeoutFn(() => {
    if (pages.isLoaded.value && !list.value.length) void reloadWithImages()
  }, 10_000)

  const drawing = usePoll(
    async () => {
      const render_ids = list.value.filter(isDrawn).map(({ render_id }) => render_id)
      return recordOrEmpty((await poll('check_generate_status_batch', { render_ids }))?.results)
    },
    {
      delayMs: 3000,
      intervalMs: 3000,
      isDone(results) {
        finish(results)
        return !list.value.some(isDrawn)
      },
    },
  )
  function show(rows: Row[]) {
    list.value = rows
    if (rows.some(isDrawn) && !drawing.polling.value) void drawing.start()
  }

  function finish(results: Record<string, Drawing | undefined>) {
    const told = ({ render_id }: Row) => results[`${render_id}`]
    const resultOf = (row: Row) => [told(row), row.listed].find((drawing) => drawing && isOver(drawing))
    const isEnding = (row: Row) => Boolean(resultOf(row)) || (row.listed === null && !told(row))
    const ending = list.value.filter((row) => isDrawn(row) && isEnding(row))
    if (!ending.length) return

    const done = ending.filter((row) => resultOf(row)?.status === 'success')
    const failed = ending
      .filter((row) => resultOf(row)?.status === 'failed')
      .map((row) => ({
        ...row,
        status: 'failed',
        status_label: '失败',
        error_msg: resultOf(row)!.error || resultOf(row)!.error_msg || '未知错误',
      }))
    ending.forEach(end)
    for (const row of done) {
      const { image_url, ...drawn } = resultOf(row)!
      const shot_id = drawn.shot_id || row.shot_id!
      shots.bumpImageVersion(shot_id)
      shots.showPicture({ id: shot_id, shot_image_url: image_url, generated_image_url: image_url })
    }
    show([...list.value.filter((row) => !ending.includes(row)), ...failed])
    // If it fails, the next listing makes up for it.
    showDrawn().catch(() => {})

    if (failed[0]) showMessage(`生成失败：${failed[0].error_msg}`)
    else if (done.length && !list.value.some(isDrawn)) showMessage('生成完成')
    else if (done.some(isLocalEdit)) showMessage('局部编辑完成')
  }

  /** One that is on its way, whether the service lists it or not. */
  function add(row: ComicQueueItem) {
    if (!isIn(list.value, 'render_id', row)) show([...list.value, row])
  }

  const leaving = new Set<string>()
  async function remove(item: Row) {
    const { queue_id } = item
    if (leaving.has(`${queue_id}`)) return
    leaving.add(`${queue_id}`)
    const removed = callComicAction('remove_generation_queue', { project_id: projectId.value, queue_id })
    const isThere = (row: Row) => isSameId(row.queue_id, queue_id) && row.listed !== null
    try {
      await makeChange(
        removed.then(() => end(item)),
        reloadWithImages,
        () => !list.value.some(isThere),
      )
    } catch (failure) {
      showMessage((failure as Error).message)
    }
    leaving.delete(`${queue_id}`)
  }

  const idsOf = (name: 'shot_id' | 'page_id' | 'scene_id') =>
    computed(() => {
      const ids = list.value.filter((item) => !isOver(item)).map((item) => item[name])
      return new Set(ids.filter((id) => Number(id)).map(String))
    })
  const busy = { shots: idsOf('shot_id'), pages: idsOf('page_id'), scenes: idsOf('scene_id') }
  const isQueued = (shot: Id) => busy.shots.value.has(`${shot}`)

  return {
    list,
    requestedShots,
    add,
    remove,
    reload,
    reloadWithImages,
    isQueued,
    isShotBusy: (id: Id) => isQueued(id) || requestedShots.has(`${id}`),
    isPageBusy: (id: Id) => busy.pages.value.has(`${id}`),
    hasPendingGeneration: computed(
      () => Object.values(busy).some(({ value }) => value.size > 0) || requestedShots.size > 0,
    ),
  }
}

export type Queue = ReturnType<typeof useQueue>
