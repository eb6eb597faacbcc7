import { draftOf } from '../../worlds/answers/drafts.ts'
import { ok, Refusal, type Call, type Endpoint } from '../call.ts'
import { beginImageTask, finishImage } from '../image-tasks.ts'
import { mapPrice } from '../prices.ts'
import type { ImageTaskRow } from '../tables.ts'
import { changeCredits } from '../../money/money.ts'

/**
 * Replies that the picture could not be drawn. The app may ask several times, but gets the credits back only once.
 */
function fail({ store, user }: Call, task: ImageTaskRow) {
  if (task.state === 'running') changeCredits(store, user, task.credits, '绘制失败退回')
  task.state = 'failed'
  return ok({ status: '3', error_message: store.imageTaskFailure })
}

export const imageTask: Endpoint = {
  submit: (call) => {
    const { type, params } = call.body
    if (type !== 'map') throw new Refusal('不支持的图片类型')
    if (!params?.map_style) throw new Refusal('请选择地图风格')
    const { id } = draftOf(call, params.worldview_id)
    return ok({ task_id: beginImageTask(call, type, id, mapPrice).id })
  },

  /** Sends `status` as text: '1' is running, '2' done, '3' failed. */
  check_status: (call) => {
    const { store, user, body } = call
    const task = store.imageTasks[body.task_id]
    if (task?.user_id !== user.id) throw new Refusal('任务不存在', 404)
    if (task.polls-- > 0) return ok({ status: '1' })
    if (store.imageTaskFailure) return fail(call, task)
    return ok({ status: '2', result_image_url: finishImage(call, task) })
  },
}
