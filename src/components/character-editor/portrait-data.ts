import { parseRecord } from '@/api/replies'
import type { Bone } from './model/bones'
import { FACE_PARAMS } from './model/face-params'
import type { Pose } from './pose/pose'
import { portraitItemsOf, type Equipped, type PortraitItem } from './wardrobe/equipment'

/** The data from which the service draws the portrait. */
export interface EditorExport {
  bones: (Bone & { size: 1 })[]
  styles: PortraitItem[]
  face_params: Record<string, number>
  parts: Record<string, never>
}

export function portraitDataOf({ bones, params }: Pose, equipped: Equipped): EditorExport {
  const face = FACE_PARAMS.map(([name, slider, defaultValue]) => [
    name,
    params.head?.[slider] ?? defaultValue,
  ])
  return {
    bones: bones.map((bone) => ({ ...bone, size: 1 })),
    styles: portraitItemsOf(equipped),
    face_params: Object.fromEntries(face),
    parts: {},
  }
}

const sliderKeys = new Map(FACE_PARAMS.map(([name, slider]) => [name, slider]))

/**
 * Reads stored face values. Their keys may be the names that the service uses, or those of the sliders. Returns
 * undefined if there is no valid value.
 */
export function readFace(values: unknown): Record<string, number> | undefined {
  const record = typeof values === 'object' ? parseRecord(values) : undefined
  const face = Object.entries(record ?? {})
    .map(([name, value]) => [sliderKeys.get(name) ?? name, parseFloat(value)] as const)
    .filter(([name, value]) => name !== '__proto__' && Number.isFinite(value))
  return face.length ? Object.fromEntries(face) : undefined
}
