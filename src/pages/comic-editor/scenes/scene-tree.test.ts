import { expect, it } from 'vitest'
import { sceneRows } from './scene-tree'

const scenes = [
  { id: 7, name: '账房', parent_id: 2, sort_order: 2 },
  { id: 5, name: '灯棚', parent_id: 1 },
  { id: 2, name: '听雨楼', sort_order: 9 },
  { id: 9, name: '孤岛', parent_id: 88, sort_order: 1 },
  { id: 0, scene_id: 6, name: '戏台', parent_id: 2, sort_order: 1 },
  { id: 1, name: '渡口', parent_id: 0 },
  { id: 8, name: '第八盏灯下', parent_id: 5 },
  { id: 4, name: '石阶', parent_id: 1 },
]
const read = (...folded: number[]) =>
  sceneRows(scenes, (id) => folded.includes(id)).map(
    ({ scene, depth, childCount }) => `${'-'.repeat(depth)}${scene.name}${childCount || ''}`,
  )

it('scenes are sorted below their parents, or on the top level if the parent is missing', () => {
  expect(read()).toEqual(['渡口2', '-石阶', '-灯棚1', '--第八盏灯下', '孤岛', '听雨楼2', '-戏台', '-账房'])
})

it('a folded scene hides all scenes inside it, but still shows how many it has', () => {
  expect(read(1, 5)).toEqual(['渡口2', '孤岛', '听雨楼2', '-戏台', '-账房'])
})
