import { expect, test } from 'vitest'
import { MANNEQUIN_BONES } from '../model/bones'
import { createAngleTracker, rotateBone, rotationTarget, type Bones } from './turning'

const rest: Bones = MANNEQUIN_BONES
const bone = (bones: Bones, id: string) => bones.find((one) => one.id === id)!
const angles = (bones: Bones, ...ids: string[]) => ids.map((id) => Math.round(bone(bones, id).angle))

test.each([
  ['the neck stops at its limit of 25 degrees if the user turns it to 80', 'neck', 80, 25],
  ['the upper body stops at its limit of -15 degrees if the user turns it to -40', 'upper_body', -40, -15],
  ['an elbow that is turned 10 degrees further than a full circle is at 10 degrees', 'elbow_L', 370, 10],
  ['an elbow that is turned back by 30 degrees from 0 is at 330 degrees', 'elbow_L', -30, 330],
])('in the pose of a character, %s', (_, id, wanted, angle) => {
  expect(angles(rotateBone(rest, id, wanted), id)).toEqual([angle])
})

test('turning a shoulder moves the whole arm and nothing else', () => {
  const turned = rotateBone(rest, 'shoulder_L', 90)
  const { x, y } = bone(turned, 'hand_L')
  // The hand was 18 to the left of the shoulder and 105 below it. After a turn by 90 degrees, it is 105 to the left
  // of the shoulder and 18 above it.
  expect([x, y]).toEqual([expect.closeTo(-32 - 105), expect.closeTo(-112 - 18)])
  expect(angles(turned, 'upper_arm_L', 'elbow_L', 'forearm_L')).toEqual([98, 90, 95])
  expect(turned.filter((bone, index) => bone !== rest[index])).toHaveLength(6)
})

test('after a full turn of the elbow the hand is back at its old position', () => {
  const { x, y } = bone(rest, 'hand_R')
  const around = [170, 350, 20, 0].reduce((bones, angle) => rotateBone(bones, 'elbow_R', angle), rest)
  expect(bone(around, 'hand_R')).toMatchObject({ x: expect.closeTo(x), y: expect.closeTo(y) })
})

test('tilting the pelvis tilts the whole figure', () => {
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

test('if 对称编辑 (symmetrical editing) is on, turning a joint turns the one on the other side in the opposite direction', () => {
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
])('when the user drags the bone "%s", the figure turns at the bone "%s"', (id, target) => {
  expect(rotationTarget(rest, id)?.id).toBe(target)
})

test('bones can still be turned if a faulty pose links them in a circle', () => {
  const circle = rest.map((bone) => (bone.id === 'shoulder_L' ? { ...bone, parent: 'hand_L' } : bone))
  expect(angles(rotateBone(circle, 'elbow_L', 30), 'elbow_L', 'hand_L')).toEqual([30, 30])
  const limbs = circle.map((bone) => ({ ...bone, id: bone.id.replace('shoulder', 'limb') }))
  expect(rotationTarget(limbs, 'upper_arm_L')).toBeUndefined()
})

test('circling a joint with a finger keeps turning it, but moving the finger across its centre does not turn it', () => {
  const elbow = { ...bone(rest, 'elbow_L'), x: 0, y: 0, angle: 300 }
  const follow = createAngleTracker(elbow, { x: 30, y: 0 })
  const directions = [0, 30, 60, 90, 135, 200, 290, 380, 450].map((degrees) => (degrees * Math.PI) / 180)
  const wanted = directions.map((turn) => follow({ x: 30 * Math.cos(turn), y: 30 * Math.sin(turn) }))
  expect(wanted.at(-1)).toBeCloseTo(750)
  expect(follow({ x: 0, y: 2 })).toBeCloseTo(750)
  expect(follow({ x: 0, y: -30 })).toBeCloseTo(750)
})
