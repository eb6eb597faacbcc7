import { useManualRefHistory } from '@vueuse/core'
import { computed, ref, shallowRef, watchEffect } from 'vue'
import type { SliderValues } from '../model/sliders'
import { readBones, restPose, applySlider, type Pose } from './pose'

const maxUndoSteps = 49

/** The state of the pose editor: the pose, the selected bone, and the changes that can be undone. */
export function usePose(initialPose = restPose) {
  const pose = shallowRef<Pose>(initialPose)
  const selectedId = ref<string>()
  const isSymmetric = ref(false)

  /**
   * True while a finger is on the figure. If the finger selects another bone, the sliders of that bone are rendered
   * only afterwards, so that the figure follows the finger without delay.
   */
  const isFigureTouched = ref(false)
  const delayedSelectedId = ref<string>()
  watchEffect(() => void (isFigureTouched.value || (delayedSelectedId.value = selectedId.value)))
  /**
   * The bone whose sliders are shown. If the user touches another bone, its sliders only appear when the finger has
   * left the figure.
   */
  const selectedBone = computed(() => pose.value.bones.find(({ id }) => id === delayedSelectedId.value))

  const { commit, last, undo, redo, canUndo, canRedo } = useManualRefHistory(pose, { capacity: maxUndoSteps })
  /**
   * Called at the end of each change, such as a drag that has moved a slider many times. If the pose is still the
   * same, no undo step is added.
   */
  function addUndoStep() {
    if (pose.value !== last.value.snapshot) commit()
  }

  function setBoneValue(id: string, sliderKey: string, value: number) {
    pose.value = applySlider(pose.value, id, sliderKey, value, isSymmetric.value)
  }

  function changePose(next: Partial<Pose>) {
    pose.value = { ...pose.value, ...next }
    addUndoStep()
  }
  function reset() {
    pose.value = restPose
    addUndoStep()
  }
  function setBones(stored: unknown) {
    const bones = readBones(stored)
    if (bones) changePose({ bones })
  }
  function setHead(values: SliderValues[string]) {
    const { params } = pose.value
    changePose({ params: { ...params, head: { ...params.head, ...values } } })
  }

  return {
    pose,
    selectedId,
    selectedBone,
    isFigureTouched,
    isSymmetric,
    setBoneValue,
    addUndoStep,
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
