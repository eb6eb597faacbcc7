import { computed, reactive, shallowRef } from 'vue'
import type { ComicQueueItem } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'

const isOver = ({ status }: ComicQueueItem) => status === 'success' || status === 'failed'

/** The pictures that are being drawn, and what has to wait for them. */
export function useQueue() {
  const queue = shallowRef<ComicQueueItem[]>([])
  /** Shots whose picture was ordered, before the queue knows of it. */
  const orderedShots = reactive(new Set<string>())

  const idsOf = (name: 'shot_id' | 'page_id' | 'scene_id') =>
    computed(() => {
      const ids = queue.value.filter((item) => !isOver(item)).map((item) => item[name])
      return new Set(ids.filter((id) => Number(id)).map(String))
    })
  const [shots, pages, scenes] = [idsOf('shot_id'), idsOf('page_id'), idsOf('scene_id')]

  return {
    queue,
    orderedShots,
    isShotBusy: (id: Id) => shots.value.has(`${id}`) || orderedShots.has(`${id}`),
    isPageBusy: (id: Id) => pages.value.has(`${id}`),
    isSceneBusy: (id: Id) => scenes.value.has(`${id}`),
    hasPendingGeneration: computed(
      () => [shots, pages, scenes].some(({ value }) => value.size > 0) || orderedShots.size > 0,
    ),
  }
}
