import type { ActionRole, ComicShot, ProjectCharacter, RoleTarget } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { parseList, isSameId, listOrEmpty, numberOrZero } from '@/api/replies'

export const SHOT_TYPES = ['远景', '全景', '中景', '近景', '特写', '过肩镜头']
export const CAMERA_ANGLES = ['平视', '俯视', '仰视', '侧拍', '斜角', '背面']

const defaultType = SHOT_TYPES[2]!
const defaultAngle = CAMERA_ANGLES[0]!

/** Returns the shot type and camera angle as a short label, such as 中景·平视. */
export const shotDesc = ({ shot_type, camera_angle }: Pick<ComicShot, 'shot_type' | 'camera_angle'>) =>
  `${shot_type || defaultType}·${camera_angle || defaultAngle}`

/**
 * The settings of a shot (a picture of the comic) that the user can edit. The service draws the picture from them.
 */
export interface ShotForm {
  shot_type: string
  camera_angle: string
  /** 0 if the shot has no scene. */
  selected_scene_id: number
  scene_time: string
  scene_weather: string
  /** What each character does in the shot. A list, although the service calls it JSON. */
  action_roles_json: CharacterAction[]
}
export interface CharacterPortrait {
  character_id: number
  /** 0 for the default portrait of the character. */
  portrait_id: number
}
export interface CharacterAction extends CharacterPortrait {
  action: string
  targets: CharacterPortrait[]
}

export const maxActionLength = 50
const maxTextLength = 200

export const defaultPortraitId = (characters: readonly ProjectCharacter[], characterId: number) =>
  numberOrZero(characters.find(({ id }) => isSameId(id, characterId))?.default_portrait_id)

export function formOf(shot: ComicShot, characters: readonly ProjectCharacter[]): ShotForm {
  const withDefaultPortrait = ({ character_id, portrait_id }: Partial<RoleTarget>): CharacterPortrait => ({
    character_id: numberOrZero(character_id),
    portrait_id: numberOrZero(portrait_id) || defaultPortraitId(characters, numberOrZero(character_id)),
  })
  const targetsOf = ({ targets, target_character_ids }: ActionRole) =>
    parseList<RoleTarget>(targets) ??
    listOrEmpty<Id>(target_character_ids).map((character_id) => ({ character_id }))

  return {
    shot_type: shot.shot_type || defaultType,
    camera_angle: shot.camera_angle || defaultAngle,
    selected_scene_id: numberOrZero(shot.selected_scene_id || shot.scene_id),
    scene_time: shot.scene_time ?? '',
    scene_weather: shot.scene_weather ?? '',
    action_roles_json: listOrEmpty<ActionRole>(shot.action_roles_json).map((role) => ({
      ...withDefaultPortrait(role),
      action: String(role.action ?? ''),
      targets: targetsOf(role).map(withDefaultPortrait),
    })),
  }
}

/** Returns a message about the first invalid field, or an empty text if the settings of the picture can be saved. */
export function faultIn({ action_roles_json, scene_time, scene_weather }: ShotForm): string {
  const actingCharacters = new Set<number>()
  for (const { character_id, action } of action_roles_json) {
    if (!character_id) return '请选择动作对应的角色'
    if (actingCharacters.has(character_id)) return '每个角色在一个镜头中只能有一个动作'
    actingCharacters.add(character_id)
    if (!action.trim()) return '请填写角色动作'
    if (action.length > maxActionLength) return `角色动作最多${maxActionLength}字`
  }
  const isTooLong = [scene_time, scene_weather].some(({ length }) => length > maxTextLength)
  return isTooLong ? '场景字段超过长度限制' : ''
}

/** Whether the form contains new texts. The service checks their content before it saves them, which takes longer. */
export function hasNewTexts(form: ShotForm, savedForm: ShotForm): boolean {
  const actionOf = (characterId: number) =>
    savedForm.action_roles_json.find(({ character_id }) => character_id === characterId)?.action.trim() ?? ''
  return (
    form.scene_time.trim() !== savedForm.scene_time.trim() ||
    form.scene_weather.trim() !== savedForm.scene_weather.trim() ||
    form.action_roles_json.some(
      ({ character_id, action }) => character_id && action.trim() !== actionOf(character_id),
    )
  )
}
