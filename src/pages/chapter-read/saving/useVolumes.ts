import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { api } from '@/api'
import type { NovelVolume } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSuccess, listOrEmpty } from '@/api/replies'

/** A save waits this long for the volumes. After that, the volume picker opens while they are still loading. */
const maxWaitMs = 1000

/**
 * The volumes of the novel. When the user saves a chapter, it can be added to one of them. They load in the
 * background, because only a save needs them.
 */
export function useVolumes(novelId: () => Id | undefined) {
  const rows = ref<NovelVolume[]>([])
  const failed = ref(false)
  const loading = ref(false)
  let rowsPromise: Promise<void> | undefined

  const load = () => (rowsPromise = loadRows())

  async function loadRows() {
    failed.value = false
    loading.value = true
    const reply = await api.getVolumes({ novel_id: novelId() }).catch(() => null)
    loading.value = false
    failed.value = !isSuccess(reply)
    if (!failed.value) rows.value = listOrEmpty(reply?.data)
  }

  /**
   * Returns false if the service has confirmed that the novel has no volumes, or if the chapter belongs to no novel.
   */
  async function mayHaveVolumes(): Promise<boolean> {
    if (novelId()) await Promise.race([rowsPromise, promiseTimeout(maxWaitMs)])
    return loading.value || failed.value || rows.value.length > 0
  }

  return { rows, failed, loading, load, mayHaveVolumes }
}

export type Volumes = ReturnType<typeof useVolumes>
