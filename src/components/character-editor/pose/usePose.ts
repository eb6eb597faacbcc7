import { useManualRefHistory } from '@vueuse/core'
import { computed, ref, shallowRef, watchEffect } from 'vue'
import type { BoneParams } from '../model/sliders'
import { readBones, restPose, shapeBone, type Pose } from './pose'

const mostUndone = 49

/** The pose of one editor, which of its bones is selected, and the way back. */
export function usePose(start = restPose) {
  const pose = shallowRef<Pose>(start)
  const selectedId = ref<string>()
  const isSymmetric = ref(false)

  /** While a finger is on the figure, nothing else is drawn anew that could hold it up. */
  const isTouched = ref(false)
  const shownId = ref<string>()
  watchEffect(() => void (isTouched.value || (shownId.value = selectedId.value)))
  /** The bone whose sliders are there. */
  const selected = computed(() => pose.value.bones.find(({ id }) => id === shownId.value))

  const { commit, last, undo, redo, canUndo, canRedo } = useManualRefHistory(pose, { capacity: mostUndone })
  /** Ends a change, which may have taken many moves; what has changed nothing is no step to undo. */
  function record() {
    if (pose.value !== last.value.snapshot) commit()
  }

  function shape(id: string, key: string, value: number) {
    pose.value = shapeBone(pose.value, id, key, value, isSymmetric.value)
  }

  function change(next: Partial<Pose>) {
    pose.value = { ...pose.value, ...next }
    record()
  }
  function reset() {
    pose.value = restPose
    record()
  }
  function setBones(stored: unknown) {
    const bones = readBones(stored)
    if (bones) change({ bones })
  }
  function setHead(values: BoneParams[string]) {
    const { params } = pose.value
    change({ params: { ...params, head: { ...params.head, ...values } } })
  }

  return {
    pose,
    selectedId,
    selected,
    isTouched,
    isSymmetric,
    shape,
    record,
    undo,
    redo,
    canUndo,
    canRedo,
    reset,
    setBones,
    setHead,
  }
}
export type PoseState = ReturnType<typeof usePose>
