import { onMounted, ref, shallowRef, watch, type ShallowRef } from 'vue'
import type { View } from '@/composables/usePanPinch'

/** Of a picture that does not tell its own. */
const usualSize = { width: 1365, height: 1024 }

/** The map in its own size, laid so that it covers the area and has its middle in sight. */
export function useMapPicture(
  area: Readonly<ShallowRef<HTMLElement | null>>,
  view: ShallowRef<View>,
  picture: () => string,
) {
  const size = shallowRef(usualSize)
  const stateAtFirst = () => (picture() ? 'loading' : 'missing')
  const state = ref<'missing' | 'loading' | 'there' | 'failed'>(stateAtFirst())

  function lay({ width, height }: typeof usualSize) {
    size.value = { width, height }
    const { clientWidth = innerWidth, clientHeight = innerHeight } = area.value ?? {}
    const scale = Math.max(clientWidth / width, clientHeight / height)
    view.value = {
      scale,
      x: (clientWidth - width * scale) / 2,
      y: (clientHeight - height * scale) / 2,
    }
  }

  function measure({ target }: Event) {
    const { naturalWidth: width, naturalHeight: height } = target as HTMLImageElement
    lay(width && height ? { width, height } : usualSize)
    state.value = 'there'
  }
  function giveUp() {
    lay(usualSize)
    state.value = 'failed'
  }
  const retry = () => (state.value = stateAtFirst())

  onMounted(() => lay(usualSize))
  watch(picture, retry)
  return { size, state, measure, giveUp, retry }
}
