import { ok, Refusal, type Endpoint } from '../../core/call.ts'
import { addRow } from '../../core/rows.ts'
import { discardMergedImage } from '../merging.ts'
import { editableProjectOf, pageIn, projectOf, shotIn, shotRecord, shotsOf } from '../projects.ts'
import { activeRenderOf } from '../renders.ts'
import type { ComicShotRow } from '../rows.ts'
import { newShot } from '../storyboard.ts'
import { refuseViolation } from '../violations.ts'

const texts = [
  'shot_type',
  'camera_angle',
  'scene_time',
  'scene_weather',
  'scene_place',
  'scene_environment',
  'scene_lighting',
] as const

/**
 * Returns only the fields that the request contains, so that a change of a shot (a picture of the comic) leaves its
 * other fields as they are.
 */
function fieldsIn(body: Record<string, any>): Partial<ComicShotRow> {
  const known = texts.filter((name) => body[name] !== undefined).map((name) => [name, String(body[name])])
  const roles = body.action_roles_json
  return { ...Object.fromEntries(known), ...(Array.isArray(roles) && { action_roles_json: roles }) }
}

export const comicShots: Endpoint = {
  create_shot: (call) => {
    const { store, body } = call
    const page = pageIn(call, editableProjectOf(call))
    const shots = shotsOf(store, page)
    if (shots.length >= 10) throw new Refusal('当前页已达到 10 个镜头上限，请拆分为新页')
    const free = [...Array(10).keys()].find((slot) => shots.every(({ slot_index }) => slot_index !== slot))
    const slot = Number(body.slot_index ?? free)
    if (shots.some(({ slot_index }) => slot_index === slot)) throw new Refusal('该格已有镜头')
    const shot_no = Math.max(0, ...shots.map((shot) => shot.shot_no)) + 1
    const { id } = addRow<ComicShotRow>(store.comicShots, {
      ...newShot(page, shot_no, slot),
      ...fieldsIn(body),
    })
    discardMergedImage(page)
    return ok({ shot_id: id })
  },

  update_shot: (call) => {
    const { store, body } = call
    const shot = shotIn(call, editableProjectOf(call))
    const fields = fieldsIn(body)
    const actions = (fields.action_roles_json ?? []).map(({ action }) => action)
    refuseViolation(store, [fields.scene_time, fields.scene_weather, ...actions])
    Object.assign(shot, fields)
    if (body.selected_scene_id !== undefined) shot.selected_scene_id = Number(body.selected_scene_id)
    return ok({ characters: shotRecord(call, shot).characters })
  },

  delete_shot: (call) => {
    const project = editableProjectOf(call)
    const shot = shotIn(call, project)
    if (activeRenderOf(call, project, shot)) throw new Refusal('该镜头有生成任务进行中')
    shot.project_id = 0
    discardMergedImage(pageIn(call, project))
    return ok()
  },

  save_shot_crop: (call) => {
    const { zoom, panX, panY } = call.body.crop ?? {}
    const shot = shotIn(call, editableProjectOf(call))
    shot.crop = { zoom: Number(zoom) || 1, panX: Number(panX) || 0, panY: Number(panY) || 0 }
    discardMergedImage(call.store.comicPages[shot.page_id])
    return ok()
  },

  list_shot_history: (call) => {
    const { drawn } = shotIn(call, projectOf(call))
    return ok({ list: drawn.map((image_url, index) => ({ id: index + 1, image_url })).reverse() })
  },

  apply_shot_history: (call) => {
    const shot = shotIn(call, editableProjectOf(call))
    const picture = shot.drawn[Number(call.body.history_id) - 1]
    if (!picture) throw new Refusal('历史图片不存在', 404)
    shot.shot_image_url = picture
    discardMergedImage(call.store.comicPages[shot.page_id])
    return ok()
  },
}
