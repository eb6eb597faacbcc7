import { expect, test } from 'vitest'
import { boneAt } from './hit-test'
import { readBones, restPose, applySlider, type Pose } from './pose'
import { usePose } from './usePose'

const xOf = ({ bones }: Pose, id: string) => bones.find((bone) => bone.id === id)?.x

test.each([
  ['upper_body', 'shoulderWidth', 75, 'shoulder', 42],
  ['upper_body', 'shoulderWidth', 55, 'shoulder', 32],
  ['lower_body', 'hipWidth', 58, 'hip', 19],
])(
  'with the slider %s.%s at %i, the distance of each %s from the middle is %i',
  (id, key, value, joint, x) => {
    const wide = applySlider(restPose, id, key, 90)
    const shaped = applySlider(wide, id, key, value)
    expect([xOf(shaped, `${joint}_L`), xOf(shaped, `${joint}_R`)]).toEqual([-x, x])
  },
)

test('if 对称编辑 (symmetrical editing) is on, a slider also changes the same bone on the other side', () => {
  const both = applySlider(restPose, 'hand_L', 'width', 20, true).params
  expect([both.hand_L!.width, both.hand_R!.width]).toEqual([20, 20])
  expect(applySlider(restPose, 'hand_L', 'width', 20).params.hand_R!.width).toBe(16)
  expect(applySlider(restPose, 'neck', 'width', 20, true).params.neck!.width).toBe(20)
})

test.each([
  ['on the head selects the head', 0, -150, 'head'],
  ['beside a forearm, near the elbow, selects the forearm', -64, -58, 'forearm_L'],
  ['well beside a shoulder selects nothing', -100, -112, undefined],
  ['outside the figure, but close to a wrist, selects the wrist', -83, -20, 'wrist_L'],
  ['far from the figure selects nothing', 120, 60, undefined],
])('in the pose editor, a tap %s', (_, x, y, id) => {
  expect(boneAt(restPose.bones, restPose.params, { x, y })?.id).toBe(id)
})

test('in a stored pose, missing values are filled in and duplicate bones are ignored', () => {
  const stored = [
    { id: 'neck', angle: '12', x: null },
    null,
    { id: 'tail', x: 5 },
    { id: 'neck', angle: 20 },
    { name: 'nobody' },
    { id: 'head', x: 'far' },
  ]
  expect(readBones(stored)).toEqual([
    { id: 'neck', name: '颈部', parent: 'upper_body', x: 0, y: -125, width: 16, height: 24, angle: 12 },
    { id: 'tail', name: 'tail', parent: '', x: 5, y: 0, width: 10, height: 10, angle: 0 },
    { id: 'head', name: '头部', parent: 'neck', x: 0, y: -155, width: 60, height: 72, angle: 0 },
  ])
  for (const nothing of [[], [null], undefined, 'neck', {}]) expect(readBones(nothing)).toBeUndefined()
})

test('the last 49 changes of a pose can be undone, and undone changes can be restored until the next change', () => {
  const state = usePose()
  const { pose, setBoneValue, addUndoStep, undo, redo, canUndo, canRedo } = state
  const length = () => pose.value.params.neck!.height
  for (let height = 1; height <= 60; height++) {
    setBoneValue('neck', 'height', height)
    addUndoStep()
  }
  let undone = 0
  while (canUndo.value && ++undone) undo()
  expect([undone, length()]).toEqual([49, 11])

  redo()
  expect(length()).toBe(12)
  // A tap that changes nothing is no undo step, so the undone changes can still be restored.
  addUndoStep()
  expect(canRedo.value).toBe(true)
  setBoneValue('neck', 'height', 30)
  addUndoStep()
  expect(canRedo.value).toBe(false)
  undo()
  expect(length()).toBe(12)
})
