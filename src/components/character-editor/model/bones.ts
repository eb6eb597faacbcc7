/**
 * A part of the figure, such as a forearm or an elbow. The point 0, 0 lies between the thighs of the figure, and y
 * grows downwards, so a positive angle turns the bone clockwise.
 */
export interface Bone {
  id: string
  name: string
  /** The id of another bone. When that bone is turned, this one moves with it. */
  parent: string
  /** The centre of the bone. When the user turns the bone, it rotates around this point. */
  x: number
  y: number
  width: number
  height: number
  /** In degrees. A bone with the angle 0 is upright. */
  angle: number
}

/**
 * The bones of the figure in its initial pose. They are drawn, listed and sent to the service in this order. If a tap
 * is equally close to two bones, it selects the first one.
 */
// prettier-ignore
export const MANNEQUIN_BONES: readonly Readonly<Bone>[] = [
  { id: 'head', name: '头部', parent: 'neck', x: 0, y: -155, width: 60, height: 72, angle: 0 },
  { id: 'neck', name: '颈部', parent: 'upper_body', x: 0, y: -125, width: 16, height: 24, angle: 0 },
  { id: 'upper_body', name: '上躯干', parent: 'root', x: 0, y: -96, width: 54, height: 64, angle: 0 },
  { id: 'lower_body', name: '下躯干', parent: 'upper_body', x: 0, y: -52, width: 48, height: 24, angle: 0 },
  { id: 'shoulder_L', name: '左肩', parent: 'upper_body', x: -32, y: -112, width: 12, height: 10, angle: 0 },
  { id: 'upper_arm_L', name: '左上臂', parent: 'shoulder_L', x: -39, y: -83, width: 14, height: 60, angle: 8 },
  { id: 'elbow_L', name: '左肘', parent: 'upper_arm_L', x: -46, y: -54, width: 9, height: 8, angle: 0 },
  { id: 'forearm_L', name: '左前臂', parent: 'elbow_L', x: -48, y: -35, width: 12, height: 38, angle: 5 },
  { id: 'wrist_L', name: '左腕', parent: 'forearm_L', x: -50, y: -16, width: 7, height: 6, angle: 0 },
  { id: 'hand_L', name: '左手', parent: 'wrist_L', x: -50, y: -7, width: 16, height: 18, angle: 0 },
  { id: 'shoulder_R', name: '右肩', parent: 'upper_body', x: 32, y: -112, width: 12, height: 10, angle: 0 },
  { id: 'upper_arm_R', name: '右上臂', parent: 'shoulder_R', x: 39, y: -83, width: 14, height: 60, angle: -8 },
  { id: 'elbow_R', name: '右肘', parent: 'upper_arm_R', x: 46, y: -54, width: 9, height: 8, angle: 0 },
  { id: 'forearm_R', name: '右前臂', parent: 'elbow_R', x: 48, y: -35, width: 12, height: 38, angle: -5 },
  { id: 'wrist_R', name: '右腕', parent: 'forearm_R', x: 50, y: -16, width: 7, height: 6, angle: 0 },
  { id: 'hand_R', name: '右手', parent: 'wrist_R', x: 50, y: -7, width: 16, height: 18, angle: 0 },
  { id: 'hip_L', name: '左髋', parent: 'lower_body', x: -14, y: -40, width: 12, height: 10, angle: 0 },
  { id: 'thigh_L', name: '左大腿', parent: 'hip_L', x: -19, y: -9, width: 20, height: 63, angle: 3 },
  { id: 'knee_L', name: '左膝', parent: 'thigh_L', x: -24, y: 22, width: 10, height: 8, angle: 0 },
  { id: 'calf_L', name: '左小腿', parent: 'knee_L', x: -25, y: 49, width: 16, height: 54, angle: 2 },
  { id: 'ankle_L', name: '左踝', parent: 'calf_L', x: -26, y: 76, width: 8, height: 6, angle: 0 },
  { id: 'foot_L', name: '左脚', parent: 'ankle_L', x: -26, y: 88, width: 14, height: 24, angle: 0 },
  { id: 'hip_R', name: '右髋', parent: 'lower_body', x: 14, y: -40, width: 12, height: 10, angle: 0 },
  { id: 'thigh_R', name: '右大腿', parent: 'hip_R', x: 19, y: -9, width: 20, height: 63, angle: -3 },
  { id: 'knee_R', name: '右膝', parent: 'thigh_R', x: 24, y: 22, width: 10, height: 8, angle: 0 },
  { id: 'calf_R', name: '右小腿', parent: 'knee_R', x: 25, y: 49, width: 16, height: 54, angle: -2 },
  { id: 'ankle_R', name: '右踝', parent: 'calf_R', x: 26, y: 76, width: 8, height: 6, angle: 0 },
  { id: 'foot_R', name: '右脚', parent: 'ankle_R', x: 26, y: 88, width: 14, height: 24, angle: 0 },
]

const JOINTS = ['shoulder', 'elbow', 'wrist', 'hip', 'knee', 'ankle']
const kindOf = (id: string) => id.split('_')[0]!

/** Whether the bone is a joint, such as an elbow. The user can turn a joint round and round, without a limit. */
export const isJoint = ({ id }: Pick<Bone, 'id'>) => JOINTS.includes(kindOf(id))

/**
 * The smallest and the largest angle in degrees, by the id or the kind of a bone. For joints this is only the range
 * of the slider: when the user turns a joint on the figure, its angle has no limit.
 */
export const JOINT_LIMITS: Readonly<Record<string, readonly [min: number, max: number]>> = {
  ...Object.fromEntries(JOINTS.map((kind) => [kind, [0, 360] as const])),
  head: [-30, 30],
  neck: [-25, 25],
  upper_body: [-15, 15],
  lower_body: [-10, 10],
}

export function angleLimitsOf(id: string): readonly [min: number, max: number] {
  const key = [id, kindOf(id)].find((key) => Object.hasOwn(JOINT_LIMITS, key))
  return key ? JOINT_LIMITS[key]! : [-180, 180]
}

/** Whether this bone can be turned on its own. All other bones only follow their `parent`. */
export const isRotatable = (bone: Pick<Bone, 'id'>) =>
  isJoint(bone) || ['head', 'neck', 'upper_body', 'lower_body'].includes(bone.id)

const otherSide = { L: 'R', R: 'L' }

/** For each bone of an arm or a leg, the id of the same bone on the other side of the body. */
export const MIRROR_BONES: ReadonlyMap<string, string> = new Map(
  MANNEQUIN_BONES.filter(({ id }) => /_[LR]$/.test(id)).map(({ id }) => [
    id,
    id.slice(0, -1) + otherSide[id.at(-1) as 'L' | 'R'],
  ]),
)
