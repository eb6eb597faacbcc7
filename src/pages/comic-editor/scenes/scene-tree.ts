import type { ComicScene } from '@/api/records/comics'
import { numberOrZero } from '@/api/replies'

export const sceneId = ({ id, scene_id }: Partial<ComicScene>) => numberOrZero(id || scene_id)

export interface SceneRow {
  scene: ComicScene
  /** 0 on the first level. */
  depth: number
  /** How many lie directly in it. */
  children: number
}

const inOrder = (one: ComicScene, other: ComicScene) =>
  numberOrZero(one.sort_order) - numberOrZero(other.sort_order) || sceneId(one) - sceneId(other)

/** Every scene above those that lie in it. One whose parent is not there yet stands on the first level. */
export function sceneRows(scenes: readonly ComicScene[], isFolded: (id: number) => boolean): SceneRow[] {
  const ids = new Set(scenes.map(sceneId))
  const ordered = [...scenes].sort(inOrder)
  const parentOf = ({ parent_id }: ComicScene) => (ids.has(Number(parent_id)) ? Number(parent_id) : 0)
  const childrenOf = (parent: number) => ordered.filter((scene) => parentOf(scene) === parent)

  const rowsIn = (parent: number, depth: number): SceneRow[] =>
    childrenOf(parent).flatMap((scene) => {
      const id = sceneId(scene)
      const row = { scene, depth, children: childrenOf(id).length }
      return isFolded(id) ? [row] : [row, ...rowsIn(id, depth + 1)]
    })
  return rowsIn(0, 0)
}
