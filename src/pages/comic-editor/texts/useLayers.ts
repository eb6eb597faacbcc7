import { shallowRef } from 'vue'
import type { ComicTextLayer } from '@/api/records/comics'
import { listIn } from '@/api/replies'

/** The texts and bubbles of the open page. */
export function useLayers() {
  const layers = shallowRef<ComicTextLayer[]>([])
  const showLayers = (rows: unknown) => void (layers.value = listIn<ComicTextLayer>(rows))
  return { layers, showLayers }
}

export type Layers = ReturnType<typeof useLayers>
