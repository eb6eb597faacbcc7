import type { ComicScene } from '@/api/records/comics'
import { numberOrZero } from '@/api/replies'
import { sceneId } from './scene-tree'

interface SceneField {
  name:
    | 'name'
    | 'scene_place'
    | 'scene_environment'
    | 'scene_lighting'
    | 'scene_atmosphere'
    | 'scene_details'
    | 'description'
  limit: number
  label: string
  placeholder?: string
  /** The smallest height of the text field, in lines. */
  rows?: number
}

export const SCENE_FIELDS: SceneField[] = [
  { name: 'name', limit: 50, label: '场景名称', placeholder: '如：图书馆二楼' },
  { name: 'scene_place', limit: 200, label: '地点（最多200字）' },
  { name: 'scene_environment', limit: 1000, label: '环境（最多1000字）' },
  { name: 'scene_lighting', limit: 200, label: '灯光（最多200字）' },
  {
    name: 'scene_atmosphere',
    limit: 200,
    label: '氛围/情绪（最多200字）',
    placeholder: '如：温馨、压抑、神秘、紧张',
  },
  {
    name: 'scene_details',
    limit: 1000,
    label: '细节描述（材质、装饰、陈设细节）',
    placeholder: '如：红砖墙面、木质书架、玻璃天窗、铁艺花纹、地面反光...',
    rows: 2,
  },
  { name: 'description', limit: 1000, label: '补充描述' },
]

/** The fields of a scene that the user can edit. */
export type SceneForm = Record<SceneField['name'], string> & { parent_id: number }

export const sceneForm = (scene: Partial<ComicScene>) =>
  ({
    ...Object.fromEntries(SCENE_FIELDS.map(({ name }) => [name, scene[name] ?? ''])),
    parent_id: numberOrZero(scene.parent_id),
  }) as SceneForm

/** Returns a message about the first invalid field, or an empty text if the scene can be saved. */
export function faultIn(form: SceneForm): string {
  if (!form.name.trim()) return '请输入场景名称'
  const tooLong = SCENE_FIELDS.find(({ name, limit }) => form[name].length > limit)
  if (!tooLong) return ''
  const { name, limit } = tooLong
  if (name === 'name') return `场景名称最多 ${limit} 字`
  return name === 'description' ? `描述字段最多 ${limit} 字` : `字段最多 ${limit} 字`
}

export interface ParentChoice {
  id: number
  text: string
}

/**
 * Returns the scenes that a new scene can be part of, top-level scenes first. A scene is a place in the comic: a
 * room, for example, can be part of a house.
 */
export const parentChoices = (scenes: readonly ComicScene[]): ParentChoice[] => [
  { id: 0, text: '顶层主场景' },
  ...[...scenes]
    .sort(
      (one, other) =>
        numberOrZero(one.scene_type) - numberOrZero(other.scene_type) ||
        one.name.localeCompare(other.name, 'zh-CN'),
    )
    .map((scene) => ({
      id: sceneId(scene),
      text: Number(scene.parent_id) ? `\u3000└ ${scene.name}` : scene.name,
    })),
]
