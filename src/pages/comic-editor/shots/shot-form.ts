import type { ActionRole, ComicShot, ProjectCharacter, RoleTarget } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { parseList, isSameId, listOrEmpty, numberOrZero } from '@/api/replies'

export const SHOT_TYPES = ['远景', '全景', '中景', '近景', '特写', '过肩镜头']
export const CAMERA_ANGLES = ['平视', '俯视', '仰视', '侧拍', '斜角', '背面']

const usualType = SHOT_TYPES[2]!
const usualAngle = CAMERA_ANGLES[0]!

/** How a shot is taken, in words. */
export const shotDesc = ({ shot_type, camera_angle }: Pick<ComicShot, 'shot_type' | 'camera_angle'>) =>
  `${shot_type || usualType}·${camera_angle || usualAngle}`

/** What the picture of a shot is drawn from, as its author sets it. */
export interface ShotForm {
  shot_type: string
  camera_angle: string
  /** 0 when there is none. */
  selected_scene_id: number
  scene_time: string
  scene_weather: string
  action_roles_json: FormRole[]
}
export interface FormTarget {
  character_id: number
  /** 0 for the character's usual one. */
  portrait_id: number
}
export interface FormRole extends FormTarget {
  action: string
  targets: FormTarget[]
}

export const longestAction = 50
const longestText = 200

export const usualPortrait = (characters: readonly ProjectCharacter[], character: number) =>
  numberOrZero(characters.find(({ id }) => isSameId(id, character))?.default_portrait_id)

export function formOf(shot: ComicShot, characters: readonly ProjectCharacter[]): ShotForm {
  const personOf = ({ character_id, portrait_id }: Partial<RoleTarget>): FormTarget => ({
    character_id: numberOrZero(character_id),
    portrait_id: numberOrZero(portrait_id) || usualPortrait(characters, numberOrZero(character_id)),
  })
  const targetsOf = ({ targets, target_character_ids }: ActionRole) =>
    parseList<RoleTarget>(targets) ??
    listOrEmpty<Id>(target_character_ids).map((character_id) => ({ character_id }))

  return {
    shot_type: shot.shot_type || usualType,
    camera_angle: shot.camera_angle || usualAngle,
    selected_scene_id: numberOrZero(shot.selected_scene_id || shot.scene_id),
    scene_time: shot.scene_time ?? '',
    scene_weather: shot.scene_weather ?? '',
    action_roles_json: listOrEmpty<ActionRole>(shot.action_roles_json).map((role) => ({
      ...personOf(role),
      action: String(role.action ?? ''),
      targets: targetsOf(role).map(personOf),
    })),
  }
}

/** What stands against saving it; empty when nothing does. */
export function faultIn({ action_roles_json, scene_time, scene_weather }: ShotForm): string {
  const acting = new Set<number>()
  for (const { character_id, action } of action_roles_json) {
    if (!character_id) return '请选择动作对应的角色'
    if (acting.has(character_id)) return '每个角色在一个镜头中只能有一个动作'
    acting.add(character_id)
    if (!action.trim()) return '请填写角色动作'
    if (action.length > longestAction) return `角色动作最多${longestAction}字`
  }
  const isTooLong = [scene_time, scene_weather].some(({ length }) => length > longestText)
  return isTooLong ? '场景字段超过长度限制' : ''
}

/** Whether the service will read new words, which takes it a while. */
export function hasNewWords(form: ShotForm, saved: ShotForm): boolean {
  const actionOf = (character: number) =>
    saved.action_roles_json.find(({ character_id }) => character_id === character)?.action.trim() ?? ''
  return (
    form.scene_time.trim() !== saved.scene_time.trim() ||
    form.scene_weather.trim() !== saved.scene_weather.trim() ||
    form.action_roles_json.some(
      ({ character_id, action }) => character_id && action.trim() !== actionOf(character_id),
    )
  )
}
