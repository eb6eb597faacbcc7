import { watch, type Ref } from 'vue'
import type { View } from '@/composables/usePanPinch'
import type { PoseState } from './usePose'

/**
 * From afar the features of a face can hardly be told: whoever shapes one sees it from close by, until they turn to
 * something else.
 */
export function useCloseLook({ pose, selected }: PoseState, view: Ref<View>, closeToHead: () => View) {
  let before: View | undefined
  const isShaping = () => selected.value?.id === 'head'
  watch(
    () => pose.value.params.head,
    () => {
      if (before || !isShaping()) return
      before = view.value
      view.value = closeToHead()
    },
  )
  watch(isShaping, () => {
    view.value = before ?? view.value
    before = undefined
  })
}
