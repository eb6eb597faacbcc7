import { ok, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { withBilling } from '../billing.ts'
import { editableProjectOf, pageIn, pagesOf, projectOf, shotIn, shotsOf } from '../projects.ts'
import {
  advanceRender,
  queueRender,
  refuseFullQueue,
  removeRender,
  activeRenderOf,
  rendersOf,
} from '../renders.ts'
import type { ComicProjectRow, ComicRenderRow, ComicShotRow } from '../rows.ts'

/**
 * An entry of the image queue has a `queue_id` and a `render_id`. The app has to remove an entry by its `queue_id`.
 * The two ids differ by this offset, so that a request with the wrong one fails.
 */
const queueIdOffset = 7000

const labels = { waiting: '排队中', generating: '生成中', success: '成功', failed: '失败' }

function queueItem({ store }: Call, project: ComicProjectRow, render: ComicRenderRow) {
  const { shot_no, shot_type, camera_angle, page_id } = store.comicShots[render.shot_id]
  const { id, shot_id, task_type, status, error_msg } = render
  return {
    queue_id: id + queueIdOffset,
    render_id: id,
    task_type,
    status,
    error_msg,
    shot_id,
    scene_id: 0,
    page_id,
    page_no: pagesOf(store, project).findIndex((page) => page.id === page_id) + 1,
    shot_no,
    shot_type,
    camera_angle,
    status_label: labels[status],
    waiting_reason: status === 'waiting' ? '前面还有其他画面在绘制，轮到后会自动开始。' : '',
  }
}

function refuseBusy(call: Call, project: ComicProjectRow, shot: ComicShotRow) {
  if (activeRenderOf(call, project, shot)) throw new Refusal('该镜头有生成任务进行中')
  refuseFullQueue(call, project)
}

/**
 * Returns the previous shot (a picture of the comic) on the page if no image of it was requested yet. Images have to
 * be requested in order.
 */
function previousShotWithoutImage(call: Call, project: ComicProjectRow, shot: ComicShotRow) {
  const before = shotsOf(call.store, pageIn(call, project)).find(
    ({ shot_no }) => shot_no === shot.shot_no - 1,
  )
  return before?.shot_status === 0 ? before : undefined
}

export const comicRenders: Endpoint = {
  generate_shot_image: (call) => {
    const { is_regenerate, confirmed, billing_token } = call.body
    const project = editableProjectOf(call)
    const shot = shotIn(call, project)
    const before = !is_regenerate && previousShotWithoutImage(call, project, shot)
    if (before)
      return ok({
        need_prev_shot: 1,
        message: `前置镜头（镜头#${before.shot_no}）未生成，请先将前置镜头加入队列。`,
      })
    if (!shot.action_roles_json.length && !confirmed && !billing_token)
      return ok({ need_confirm: 1, message: '该镜头还没有角色动作，将只绘制场景，确定要继续吗？' })
    return withBilling(call, 'shot', () => {
      if (!shot.selected_scene_id) throw new Refusal('请先为镜头选择场景')
      refuseBusy(call, project, shot)
      return (words) => ({ status: 'queued', render_id: queueRender(call, shot, 1, words).id })
    })
  },

  edit_shot_image: (call) =>
    withBilling(call, 'shot', () => {
      const project = editableProjectOf(call)
      const shot = shotIn(call, project)
      required(call.body.edit_prompt, '请填写编辑描述')
      if (!shot.shot_image_url) throw new Refusal('请先生成该镜头图片')
      refuseBusy(call, project, shot)
      return (words) => ({
        status: call.store.comicEditStatus,
        render_id: queueRender(call, shot, 3, words).id,
      })
    }),

  list_generation_queue: (call) => {
    const project = projectOf(call)
    const renders = rendersOf(call, project)
    for (const render of renders) advanceRender(call, project, render)
    return ok({ list: renders.map((render) => queueItem(call, project, render)) })
  },

  check_generate_status_batch: (call) => {
    const project = projectOf(call)
    const wanted = [call.body.render_ids ?? []].flat().map(Number)
    const renders = rendersOf(call, project).filter(({ id }) => wanted.includes(id))
    const results = renders.map((render) => {
      advanceRender(call, project, render)
      const { id, shot_id, status, error_msg } = render
      const image_url = status === 'success' ? call.store.comicShots[shot_id].shot_image_url : ''
      return [id, { status, image_url, shot_id, scene_id: 0, error: error_msg }]
    })
    return ok({ results: Object.fromEntries(results) })
  },

  remove_generation_queue: (call) => {
    const id = Number(call.body.queue_id) - queueIdOffset
    const render = rendersOf(call, projectOf(call)).find((row) => row.id === id)
    if (!render) throw new Refusal('任务不存在或已完成', 404)
    removeRender(call, render)
    return ok()
  },
}
