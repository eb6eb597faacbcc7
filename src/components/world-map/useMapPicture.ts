import { onMounted, ref, shallowRef, watch, type ShallowRef } from 'vue'
import type { View } from '@/composables/usePanPinch'

/** Used until the image has loaded, and for images that do not state their size. */
const defaultSize = { width: 1365, height: 1024 }

/** The size and loading state of a map image. The image is scaled so that it covers the area, and centred in it. */
export function useMapPicture(
  area: Readonly<ShallowRef<HTMLElement | null>>,
  view: ShallowRef<View>,
  pictureUrl: () => string,
) {
  const size = shallowRef(defaultSize)
  const initialState = () => (pictureUrl() ? 'loading' : 'missing')
  const state = ref<'missing' | 'loading' | 'loaded' | 'failed'>(initialState())

  function coverArea({ width, height }: typeof defaultSize) {
    size.value = { width, height }
    const { clientWidth = innerWidth, clientHeight = innerHeight } = area.value ?? {}
    const scale = Math.max(clientWidth / width, clientHeight / height)
    view.value = {
      scale,
      x: (clientWidth - width * scale) / 2,
      y: (clientHeight - height * scale) / 2,
    }
  }

  function showLoadedPicture({ target }: Event) {
    const { naturalWidth: width, naturalHeight: height } = target as HTMLImageElement
    coverArea(width && height ? { width, height } : defaultSize)
    state.value = 'loaded'
  }
  function showFailure() {
    coverArea(defaultSize)
    state.value = 'failed'
  }
  const retry = () => (state.value = initialState())

  onMounted(() => coverArea(defaultSize))
  watch(pictureUrl, retry)
  return { size, state, showLoadedPicture, showFailure, retry }
}
