import { ok, withoutLogin, pageOf, Refusal, type Endpoint } from '../../core/call.ts'
import { beginImageTask, finishImage } from '../../core/image-tasks.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { portraitCost } from '../portrait-cost.ts'
import { addPoints } from '../gugu/points.ts'
import { ownCharacter, portraitsOf } from '../portraits.ts'
import type { PortraitRow } from '../rows.ts'

export const portraitActions: Endpoint = {
  preview_cost: (call) => {
    ownCharacter(call, call.body.character_id)
    return ok({ ...portraitCost(call), balance: call.user.word_count })
  },

  generate_portrait: (call) => {
    const { id } = ownCharacter(call, call.body.character_id)
    return ok({ task_id: beginImageTask(call, 'portrait', id, portraitCost(call).actual_cost).id })
  },

  re_edit_character: (call) => {
    ownCharacter(call, call.body.character_id)
    return ok()
  },

  /** If the user has generated several portraits, the last one is confirmed. */
  confirm_character: (call) => {
    const { store, body } = call
    const character = ownCharacter(call, body.character_id)
    const task = rowsOf(store.imageTasks).findLast(
      ({ type, subject_id, state }) => type === 'portrait' && subject_id === character.id && state === 'done',
    )
    if (!task) throw new Refusal('立绘尚未生成')
    const { styles, bones, face_params } = body
    const portrait = addRow<PortraitRow>(store.portraits, {
      character_id: character.id,
      url: finishImage(call, task),
      edit_data: { styles, bones, face_params },
    })
    if (body.set_as_display) character.portrait_url = character.portrait_thumb_url = portrait.url
    addPoints(call, character.id, 'portrait', '立绘制作', 1)
    return ok()
  },

  get_character_portraits: withoutLogin(({ store, query }) =>
    ok(pageOf(portraitsOf(store, Number(query.character_id)), query)),
  ),
  set_display_portrait: (call) => {
    const { store, body } = call
    const character = ownCharacter(call, body.character_id)
    const portrait = portraitsOf(store, character.id).find(({ id }) => id === Number(body.portrait_id))
    if (!portrait) throw new Refusal('立绘不存在或已被删除', 404)
    character.portrait_url = character.portrait_thumb_url = portrait.url
    return ok()
  },

  get_portrait_editor_data: (call) => {
    const { character_id, portrait_id } = call.query
    const { id, portrait_url, portrait_thumb_url } = ownCharacter(call, character_id)
    const own = rowsOf(call.store.portraits).filter((row) => row.character_id === id)
    const portrait = own.find((row) => row.id === Number(portrait_id)) ?? own.at(-1)
    return ok({
      character_id: id,
      portrait_url: portrait?.url ?? portrait_url,
      portrait_thumb_url: portrait?.url ?? portrait_thumb_url,
      edit_data: portrait?.edit_data ?? {},
    })
  },
}
