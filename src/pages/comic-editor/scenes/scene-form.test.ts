import { expect, it } from 'vitest'
import { faultIn, parentChoices, sceneForm } from './scene-form'

const long = (length: number) => '灯'.repeat(length)

it.each([
  ['without a name cannot be saved', { name: ' ' }, '请输入场景名称'],
  ['whose name is too long cannot be saved', { name: long(51) }, '场景名称最多 50 字'],
  [
    'whose place and description are both too long gets an error message about the place, which comes first',
    { name: '渡口', scene_place: long(201), description: long(1001) },
    '字段最多 200 字',
  ],
  [
    'whose details are too long cannot be saved',
    { name: '渡口', scene_details: long(1001) },
    '字段最多 1000 字',
  ],
  [
    'whose description is too long cannot be saved',
    { name: '渡口', description: long(1001) },
    '描述字段最多 1000 字',
  ],
  [
    'whose texts have exactly the greatest allowed length can be saved',
    { name: long(50), scene_place: long(200), description: long(1000) },
    '',
  ],
])('a comic scene %s', (_, scene, fault) => {
  expect(faultIn(sceneForm(scene))).toBe(fault)
})

it('a new scene can be placed in any other scene, and top-level scenes are listed first', () => {
  const scenes = [
    { id: 3, name: '灯棚', parent_id: 1, scene_type: 2 },
    { id: 2, name: '听雨楼', scene_type: 1 },
    { id: 0, scene_id: 1, name: '北渡口', scene_type: 1 },
  ]
  expect(parentChoices(scenes)).toEqual([
    { id: 0, text: '顶层主场景' },
    { id: 1, text: '北渡口' },
    { id: 2, text: '听雨楼' },
    { id: 3, text: '\u3000└ 灯棚' },
  ])
})
