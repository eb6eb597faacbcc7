import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { picture } from '../../core/pictures.ts'
import { imagePrices } from '../../core/prices.ts'
import { addRow } from '../../core/rows.ts'
import { changeWords } from '../../money/money.ts'
import type { ImageTaskRow } from '../rows.ts'
import { draftOf } from './drafts.ts'

function drawMap(call: Call, task: ImageTaskRow) {
  const draft = draftOf(call, task.worldview_id)
  draft.map_image_original = picture(1365, 1024, `${draft.id}·${task.id}`, 'map')
  return draft.map_image_original
}

/** Nobody pays for a picture that was not drawn. */
function fail({ store, user }: Call, task: ImageTaskRow) {
  if (task.state === 'running') changeWords(store, user, imagePrices[task.type], '绘制失败退回')
  task.state = 'failed'
  return ok({ status: '3', error_message: store.imageTaskFailure })
}

export const imageTask: Endpoint = {
  submit: (call) => {
    const { store, user, body } = call
    if (body.type !== 'map') throw new Refusal('不支持的图片类型')
    const { worldview_id, map_style } = body.params ?? {}
    if (!map_style) throw new Refusal('请选择地图风格')
    const task = addRow<ImageTaskRow>(store.imageTasks, {
      user_id: user.id,
      type: body.type,
      worldview_id: draftOf(call, worldview_id).id,
      polls: store.imageTaskPolls,
      state: 'running',
    })
    if (!task.polls && !store.imageTaskFailure) drawMap(call, task)
    return ok({ task_id: task.id })
  },

  /** Numbers come as text here. */
  check_status: (call) => {
    const { store, user, body } = call
    const task = store.imageTasks[body.task_id]
    if (task?.user_id !== user.id) throw new Refusal('任务不存在', 404)
    if (task.polls-- > 0) return ok({ status: '1' })
    if (store.imageTaskFailure) return fail(call, task)
    task.state = 'done'
    return ok({ status: '2', result_image_url: drawMap(call, task) })
  },
}
