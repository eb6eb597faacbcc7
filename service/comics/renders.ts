/*
 * Simulates a queue that draws images for comic shots. `queueRender` stores a row with a
 * countdown, `advanceRender` lowers it with each status request and ends in a new image or a
 * refund, and `removeRender` takes out rows that are still waiting. The status of the shot is kept
 * in step with its render. `queueRender` neither checks the queue length nor takes credits, so
 * callers have to do both.
 */
import { Refusal, type Call } from '../core/call.ts'
import { addRow, rowsOf } from '../core/rows.ts'
import { changeCredits } from '../money/money.ts'
import { discardMergedImage } from './merging.ts'
import { pagesOf } from './projects.ts'
import type { ComicProjectRow, ComicRenderRow, ComicShotRow } from './rows.ts'
import { addShotImage } from './storyboard.ts'

/** The maximum number of images of one comic that can be waiting or being drawn at the same time. */
const maxQueueLength = 5

const isActive = ({ status }: ComicRenderRow) => status === 'waiting' || status === 'generating'

export const rendersOf = ({ store }: Call, project: ComicProjectRow) =>
  rowsOf(store.comicRenders).filter(({ project_id }) => project_id === project.id)

export const activeRenderOf = (call: Call, project: ComicProjectRow, shot: ComicShotRow) =>
  rendersOf(call, project).find((row) => row.shot_id === shot.id && isActive(row))

export function refuseFullQueue(call: Call, project: ComicProjectRow) {
  if (rendersOf(call, project).filter(isActive).length < maxQueueLength) return
  const message = `当前已有 ${maxQueueLength} 个生成任务在排队，请等待完成后再试。`
  throw new Refusal(message, 429, 200, { queue_full: 1 })
}

/**
 * With 4 polls, a render is waiting at 4 and 3, generating at 2 and 1, and finished by the fourth
 * request. Starting with 2 or fewer, it never waits and so cannot be removed.
 */
const statusAfter = (polls: number) => (polls > 2 ? 'waiting' : 'generating')
const resetShotStatus = (shot: ComicShotRow) => (shot.shot_status = shot.drawn.length ? 2 : 0)

export function queueRender(call: Call, shot: ComicShotRow, task_type: 1 | 3, words: number) {
  const { store } = call
  const polls = store.comicRenderPolls
  shot.shot_status = 1
  const { project_id, id: shot_id } = shot
  const row = {
    project_id,
    shot_id,
    task_type,
    polls,
    status: statusAfter(polls),
    error_msg: '',
    words,
  } as const
  return addRow<ComicRenderRow>(store.comicRenders, row)
}

/**
 * Leaves the shot's status to the caller, because the shot may no longer exist.
 */
function failAndRefund({ store, user }: Call, render: ComicRenderRow, reason: string) {
  Object.assign(render, { status: 'failed', error_msg: reason })
  changeCredits(store, user, render.words, '漫画镜头失败退回')
}

/** Called each time the app asks for the state of an image: finishes the image after enough requests. */
export function advanceRender(call: Call, project: ComicProjectRow, render: ComicRenderRow) {
  if (!isActive(render)) return
  if (--render.polls > 0) {
    render.status = statusAfter(render.polls)
    return
  }
  const { store } = call
  const shot = store.comicShots[render.shot_id]
  const pages = pagesOf(store, project)
  // A shot with `project_id` 0 counts as deleted. No page is found then, and the render fails with
  // a refund.
  const page = pages.find(({ id }) => shot?.project_id && id === shot.page_id)
  const failure = page ? store.comicRenderFailures[render.shot_id] : '镜头已被删除'
  if (!page || failure) {
    failAndRefund(call, render, failure)
    // A shot that already has images goes back to 2, so a failed new attempt does not hide them;
    // only a shot without images gets 3.
    if (shot) shot.shot_status = shot.drawn.length ? 2 : 3
    return
  }
  render.status = 'success'
  addShotImage(shot, page, pages.indexOf(page) + 1, project.title)
  // The merged image of the page still shows the shot as it was before.
  discardMergedImage(page)
}

export function removeRender({ store, user }: Call, render: ComicRenderRow) {
  if (render.status !== 'waiting') throw new Refusal('任务已开始生成，无法移出队列')
  // The row stays stored, but `rendersOf` no longer finds it under its project, which frees its
  // place in the queue.
  render.project_id = 0
  changeCredits(store, user, render.words, '漫画镜头移出队列退回')
  resetShotStatus(store.comicShots[render.shot_id])
}
