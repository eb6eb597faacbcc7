import { useEventListener } from '@vueuse/core'
import type { Ref } from 'vue'
import { boneAt } from './hit-test'
import type { Pose } from './pose'
import { createAngleTracker, rotationTarget, type Point } from './turning'
import type { PoseState } from './usePose'

/** A press that moves no further than this, horizontally and vertically, is still a tap. */
const tapTolerancePx = 3
/** The second finger of a pinch touches the screen within this time after the first one. */
const maxPinchDelayMs = 300

interface Press {
  event: PointerEvent
  hasMoved: boolean
  previousState: { pose: Pose; selectedId?: string }
  isBesideFigure: boolean
  /** The bone that the finger turns. `angleAt` returns the angle of the bone for a position of the finger. */
  rotation?: { id: string; angleAt: (point: Point) => number }
}

/**
 * Selects a bone when the user taps it, and turns it when they drag it. A tap beside the figure clears the selection.
 * Drags beside the figure and pinches are left to `usePanPinch`, which moves the view.
 */
export function useFigureTouch(
  area: Ref<HTMLElement | null>,
  { pose, selectedId, isFigureTouched, setBoneValue, addUndoStep }: PoseState,
  pointOf: (event: PointerEvent) => Point,
  onSelect: (id: string) => void,
) {
  let press: Press | undefined

  function beginPress(event: PointerEvent) {
    if (event.button !== 0) return
    if (!event.isPrimary) return giveWayToPinch(event)
    const { bones, params } = pose.value
    const previousState = { pose: pose.value, selectedId: selectedId.value }
    const point = pointOf(event)
    const bone = boneAt(bones, params, point)
    const target = bone && rotationTarget(bones, bone.id)
    const rotation = target && { id: target.id, angleAt: createAngleTracker(target, point) }
    press = { event, hasMoved: false, previousState, isBesideFigure: !bone, rotation }
    isFigureTouched.value = true
    if (!bone) return
    selectedId.value = bone.id
    onSelect(bone.id)
  }

  /**
   * Called when a second finger touches the screen. If a pinch begins, the first finger may already have selected or
   * turned a bone, which was not intended and is undone.
   */
  function giveWayToPinch({ timeStamp }: PointerEvent) {
    if (press && timeStamp - press.event.timeStamp < maxPinchDelayMs) {
      pose.value = press.previousState.pose
      selectedId.value = press.previousState.selectedId
    }
    clearPress()
  }

  function turnBone(event: PointerEvent) {
    if (event.pointerId !== press?.event.pointerId) return
    const { clientX, clientY } = press.event
    press.hasMoved ||=
      Math.max(Math.abs(event.clientX - clientX), Math.abs(event.clientY - clientY)) > tapTolerancePx
    const { hasMoved, rotation } = press
    if (hasMoved && rotation) setBoneValue(rotation.id, 'angle', rotation.angleAt(pointOf(event)))
  }

  function clearPress() {
    press = undefined
    isFigureTouched.value = false
    addUndoStep()
  }

  function endPress({ pointerId }: PointerEvent) {
    if (pointerId !== press?.event.pointerId) return
    const { isBesideFigure, hasMoved } = press
    clearPress()
    if (isBesideFigure && !hasMoved) selectedId.value = undefined
  }

  useEventListener(area, 'pointerdown', beginPress)
  // Listens on the window, so that the bone keeps turning while the finger is outside the canvas.
  useEventListener(window, 'pointermove', turnBone)
  useEventListener(window, ['pointerup', 'pointercancel'], endPress)
}
