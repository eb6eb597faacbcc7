import { useEventListener } from '@vueuse/core'
import type { Ref } from 'vue'
import { boneAt } from './hit-test'
import type { Pose } from './pose'
import { followAround, rotationTarget, type Point } from './turning'
import type { PoseState } from './usePose'

/** In pixels each way: a finger that taps does not lie still. */
const slack = 3
/** In ms: fingers that zoom come down almost together. */
const pinchPause = 300

interface Press {
  event: PointerEvent
  hasMoved: boolean
  before: { pose: Pose; selectedId?: string }
  isBeside: boolean
  /** The bone that the finger turns, and the angle that it wants. */
  turning?: { id: string; follow: (point: Point) => number }
}

/**
 * A tap selects a bone, or none beside the figure, and a drag turns the bone below the finger. Drags beside the figure
 * and two fingers are left to whoever moves the view.
 */
export function useFigureTouch(
  area: Ref<HTMLElement | null>,
  { pose, selectedId, isTouched, shape, record }: PoseState,
  /** Where on the figure somebody points. */
  pointOf: (event: PointerEvent) => Point,
  onSelect: (id: string) => void,
) {
  let press: Press | undefined

  function begin(event: PointerEvent) {
    if (event.button !== 0) return
    if (!event.isPrimary) return makeWay(event)
    const { bones, params } = pose.value
    const before = { pose: pose.value, selectedId: selectedId.value }
    const point = pointOf(event)
    const bone = boneAt(bones, params, point)
    const target = bone && rotationTarget(bones, bone.id)
    const turning = target && { id: target.id, follow: followAround(target, point) }
    press = { event, hasMoved: false, before, isBeside: !bone, turning }
    isTouched.value = true
    if (!bone) return
    selectedId.value = bone.id
    onSelect(bone.id)
  }

  /** For two fingers: what the first one has changed on its way to a pinch was not meant. */
  function makeWay({ timeStamp }: PointerEvent) {
    if (press && timeStamp - press.event.timeStamp < pinchPause) {
      pose.value = press.before.pose
      selectedId.value = press.before.selectedId
    }
    finish()
  }

  function follow(event: PointerEvent) {
    if (event.pointerId !== press?.event.pointerId) return
    const { clientX, clientY } = press.event
    press.hasMoved ||= Math.max(Math.abs(event.clientX - clientX), Math.abs(event.clientY - clientY)) > slack
    const { hasMoved, turning } = press
    if (hasMoved && turning) shape(turning.id, 'angle', turning.follow(pointOf(event)))
  }

  function finish() {
    press = undefined
    isTouched.value = false
    record()
  }

  function end({ pointerId }: PointerEvent) {
    if (pointerId !== press?.event.pointerId) return
    const { isBeside, hasMoved } = press
    finish()
    if (isBeside && !hasMoved) selectedId.value = undefined
  }

  useEventListener(area, 'pointerdown', begin)
  // A finger that slides off the figure goes on turning it.
  useEventListener(window, 'pointermove', follow)
  useEventListener(window, ['pointerup', 'pointercancel'], end)
}
