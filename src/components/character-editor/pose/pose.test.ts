import { expect, test } from 'vitest'
import { boneAt } from './hit-test'
import { readBones, restPose, shapeBone, type Pose } from './pose'
import { usePose } from './usePose'

const place = ({ bones }: Pose, id: string) => bones.find((bone) => bone.id === id)?.x

test.each([
  ['upper_body', 'shoulderWidth', 75, 'shoulder', 42],
  ['upper_body', 'shoulderWidth', 55, 'shoulder', 32],
  ['lower_body', 'hipWidth', 58, 'hip', 19],
])('%s with a %s of %i has each %s at %i', (id, key, value, joint, x) => {
  const wide = shapeBone(restPose, id, key, 90)
  const shaped = shapeBone(wide, id, key, value)
  expect([place(shaped, `${joint}_L`), place(shaped, `${joint}_R`)]).toEqual([-x, x])
})

test('a limb is shaped with the one on the other side where it is wanted', () => {
  const both = shapeBone(restPose, 'hand_L', 'width', 20, true).params
  expect([both.hand_L!.width, both.hand_R!.width]).toEqual([20, 20])
  expect(shapeBone(restPose, 'hand_L', 'width', 20).params.hand_R!.width).toBe(16)
  expect(shapeBone(restPose, 'neck', 'width', 20, true).params.neck!.width).toBe(20)
})

test.each([
  ['on the head', 0, -150, 'head'],
  ['beside a forearm, closer to its elbow', -64, -58, 'forearm_L'],
  ['well beside a shoulder', -100, -112, undefined],
  ['outside all of them, close to one', -83, -20, 'wrist_L'],
  ['far from the figure', 120, 60, undefined],
])('%s (%i, %i) lies %s', (_, x, y, id) => {
  expect(boneAt(restPose.bones, restPose.params, { x, y })?.id).toBe(id)
})

test('a stored pose is read in its order, however it was left', () => {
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

test('49 changes can be undone; a new one drops those that were undone', () => {
  const state = usePose()
  const { pose, shape, record, undo, redo, canUndo, canRedo } = state
  const length = () => pose.value.params.neck!.height
  for (let height = 1; height <= 60; height++) {
    shape('neck', 'height', height)
    record()
  }
  let undone = 0
  while (canUndo.value && ++undone) undo()
  expect([undone, length()]).toEqual([49, 11])

  redo()
  expect(length()).toBe(12)
  // A tap changes nothing, and keeps the way forward.
  record()
  expect(canRedo.value).toBe(true)
  shape('neck', 'height', 30)
  record()
  expect(canRedo.value).toBe(false)
  undo()
  expect(length()).toBe(12)
})
