import { expect, test } from 'vitest'
import { MANNEQUIN_BONES } from '../model/bones'
import { followAround, rotateBone, rotationTarget, type Bones } from './turning'

const rest: Bones = MANNEQUIN_BONES
const bone = (bones: Bones, id: string) => bones.find((one) => one.id === id)!
const angles = (bones: Bones, ...ids: string[]) => ids.map((id) => Math.round(bone(bones, id).angle))

test.each([
  ['neck', 80, 25],
  ['upper_body', -40, -15],
  ['elbow_L', 370, 10],
  ['elbow_L', -30, 330],
])('%s asked for %i stands at %i', (id, wanted, angle) => {
  expect(angles(rotateBone(rest, id, wanted), id)).toEqual([angle])
})

test('what hangs on a bone goes round with it, and nothing else moves', () => {
  const turned = rotateBone(rest, 'shoulder_L', 90)
  const { x, y } = bone(turned, 'hand_L')
  // 18 to the left of its shoulder and 105 below it.
  expect([x, y]).toEqual([expect.closeTo(-32 - 105), expect.closeTo(-112 - 18)])
  expect(angles(turned, 'upper_arm_L', 'elbow_L', 'forearm_L')).toEqual([98, 90, 95])
  expect(turned.filter((bone, index) => bone !== rest[index])).toHaveLength(6)
})

test('past a full turn a joint goes on the short way', () => {
  const { x, y } = bone(rest, 'hand_R')
  const around = [170, 350, 20, 0].reduce((bones, angle) => rotateBone(bones, 'elbow_R', angle), rest)
  expect(bone(around, 'hand_R')).toMatchObject({ x: expect.closeTo(x), y: expect.closeTo(y) })
})

test('the whole figure leans with its pelvis, and the torso goes on from there', () => {
  const leaning = rotateBone(rest, 'lower_body', -5)
  expect(angles(leaning, 'lower_body', 'upper_body', 'neck', 'shoulder_L', 'hip_L', 'thigh_R')).toEqual([
    -5, -5, -5, 355, -5, -8,
  ])
  const apart = (bones: Bones) => {
    const [head, foot] = [bone(bones, 'head'), bone(bones, 'foot_L')]
    return Math.hypot(head.x - foot.x, head.y - foot.y)
  }
  expect(apart(leaning)).toBeCloseTo(apart(rest))
})

test('the other side turns the other way where it is wanted', () => {
  expect(angles(rotateBone(rest, 'elbow_L', 30, true), 'elbow_L', 'elbow_R')).toEqual([30, 330])
  expect(angles(rotateBone(rest, 'elbow_L', 30), 'elbow_R')).toEqual([0])
  expect(angles(rotateBone(rest, 'neck', 10, true), 'neck', 'head')).toEqual([10, 10])
})

test.each([
  ['head', 'neck'],
  ['neck', 'neck'],
  ['upper_arm_L', 'shoulder_L'],
  ['hand_R', 'wrist_R'],
  ['calf_L', 'knee_L'],
])('a finger on %s turns %s', (id, target) => {
  expect(rotationTarget(rest, id)?.id).toBe(target)
})

test('bones that hang on each other in a circle can be turned', () => {
  const circle = rest.map((bone) => (bone.id === 'shoulder_L' ? { ...bone, parent: 'hand_L' } : bone))
  expect(angles(rotateBone(circle, 'elbow_L', 30), 'elbow_L', 'hand_L')).toEqual([30, 30])
  const limbs = circle.map((bone) => ({ ...bone, id: bone.id.replace('shoulder', 'limb') }))
  expect(rotationTarget(limbs, 'upper_arm_L')).toBeUndefined()
})

test('a finger that goes round a joint turns it on and on, whichever way it crosses its middle', () => {
  const elbow = { ...bone(rest, 'elbow_L'), x: 0, y: 0, angle: 300 }
  const follow = followAround(elbow, { x: 30, y: 0 })
  const places = [0, 30, 60, 90, 135, 200, 290, 380, 450].map((degrees) => (degrees * Math.PI) / 180)
  const wanted = places.map((turn) => follow({ x: 30 * Math.cos(turn), y: 30 * Math.sin(turn) }))
  expect(wanted.at(-1)).toBeCloseTo(750)
  expect(follow({ x: 0, y: 2 })).toBeCloseTo(750)
  expect(follow({ x: 0, y: -30 })).toBeCloseTo(750)
})
