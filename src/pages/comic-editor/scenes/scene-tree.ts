import type { ComicScene } from '@/api/records/comics'
import { numberOrZero } from '@/api/replies'

export const sceneId = ({ id, scene_id }: Partial<ComicScene>) => numberOrZero(id || scene_id)

export interface SceneRow {
  scene: ComicScene
  /** 0 for a top-level scene, 1 for a scene inside it, and so on. */
  depth: number
  /** The number of scenes directly inside this one. */
  childCount: number
}

const compareScenes = (one: ComicScene, other: ComicScene) =>
  numberOrZero(one.sort_order) - numberOrZero(other.sort_order) || sceneId(one) - sceneId(other)

/**
 * Returns the scenes as the rows of a tree: each scene is followed by the scenes inside it, unless it is folded. A
 * scene whose parent is not loaded yet is shown on the top level.
 */
export function sceneRows(scenes: readonly ComicScene[], isFolded: (id: number) => boolean): SceneRow[] {
  const ids = new Set(scenes.map(sceneId))
  const sortedScenes = [...scenes].sort(compareScenes)
  const parentIdOf = ({ parent_id }: ComicScene) => (ids.has(Number(parent_id)) ? Number(parent_id) : 0)
  const childrenOf = (parent: number) => sortedScenes.filter((scene) => parentIdOf(scene) === parent)

  const rowsIn = (parent: number, depth: number): SceneRow[] =>
    childrenOf(parent).flatMap((scene) => {
      const id = sceneId(scene)
      const row = { scene, depth, childCount: childrenOf(id).length }
      return isFolded(id) ? [row] : [row, ...rowsIn(id, depth + 1)]
    })
  return rowsIn(0, 0)
}
