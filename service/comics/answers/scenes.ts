import { ok, pageOf, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, searchRows, rowsOf } from '../../core/rows.ts'
import { portraitsOf } from '../../characters/portraits.ts'
import { editableProjectOf, projectOf } from '../projects.ts'
import type { ComicProjectRow, ComicSceneRow } from '../rows.ts'
import { refuseViolation } from '../violations.ts'

const texts = [
  'scene_place',
  'scene_environment',
  'scene_lighting',
  'scene_atmosphere',
  'scene_details',
  'description',
] as const

const scenesOf = ({ store }: Call, project: ComicProjectRow) =>
  rowsOf(store.comicScenes).filter(({ project_id }) => project_id === project.id)

function sceneIn(call: Call, project: ComicProjectRow) {
  const scene = scenesOf(call, project).find(({ id }) => id === Number(call.body.scene_id))
  if (!scene) throw new Refusal('场景不存在或已被删除', 404)
  return scene
}

export const comicScenes: Endpoint = {
  list_scenes: (call) => {
    const { body } = call
    const rows = searchRows(scenesOf(call, projectOf(call)), body.keyword, (scene) => [
      scene.name,
      scene.scene_place,
      scene.description,
    ])
    const { list, total } = pageOf(rows, body)
    return ok({ list, total })
  },

  save_scene: (call) => {
    const { store, body } = call
    const project = editableProjectOf(call)
    const name = required(body.name, '请输入场景名称').trim()
    const described = Object.fromEntries(texts.map((field) => [field, String(body[field] ?? '')]))
    refuseViolation(store, [name, ...Object.values(described)])
    const fields = { name, ...(described as Pick<ComicSceneRow, (typeof texts)[number]>) }
    if (Number(body.scene_id)) {
      Object.assign(sceneIn(call, project), fields)
      return ok()
    }
    const parent = store.comicScenes[String(body.parent_id)]
    const own = {
      project_id: project.id,
      parent_id: parent?.id ?? 0,
      scene_type: (parent?.scene_type ?? 0) + 1,
    }
    addRow<ComicSceneRow>(store.comicScenes, {
      ...own,
      ...fields,
      sort_order: scenesOf(call, project).length + 1,
    })
    return ok()
  },

  delete_scene: (call) => {
    sceneIn(call, editableProjectOf(call)).project_id = 0
    return ok()
  },

  list_character_portraits: (call) => {
    const { character_id, page, per_page } = call.body
    projectOf(call)
    const rows = portraitsOf(call.store, Number(character_id))
    const { list, total, pagination } = pageOf(rows, { page, page_size: per_page })
    return ok({
      portraits: list.map(({ id, url, portrait_thumb_url }) => ({
        id,
        portrait_url: url,
        portrait_thumb_url,
      })),
      total,
      page: pagination.page,
    })
  },
}
