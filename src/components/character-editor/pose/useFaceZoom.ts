import { watch, type Ref } from 'vue'
import type { View } from '@/composables/usePanPinch'
import type { PoseState } from './usePose'

/**
 * Zooms in on the head as soon as the user changes the face, because its features are too small otherwise. When the
 * head is no longer selected, the previous view returns.
 */
export function useFaceZoom({ pose, selectedBone }: PoseState, view: Ref<View>, headView: () => View) {
  let previousView: View | undefined
  const isHeadSelected = () => selectedBone.value?.id === 'head'
  watch(
    () => pose.value.params.head,
    () => {
      if (previousView || !isHeadSelected()) return
      previousView = view.value
      view.value = headView()
    },
  )
  watch(isHeadSelected, () => {
    view.value = previousView ?? view.value
    previousView = undefined
  })
}
