import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { api } from '@/api'
import type { NovelVolume } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSuccess, listOrEmpty } from '@/api/replies'

/** An author who saves does not wait longer for a question. */
const patience = 1000

/** The volumes that a chapter can go into. Only a save asks for them: the text needn't wait. */
export function useVolumes(novelId: () => Id | undefined) {
  const rows = ref<NovelVolume[]>([])
  const failed = ref(false)
  const loading = ref(false)
  let arriving: Promise<void> | undefined

  const load = () => (arriving = ask())

  async function ask() {
    failed.value = false
    loading.value = true
    const reply = await api.getVolumes({ novel_id: novelId() }).catch(() => null)
    loading.value = false
    failed.value = !isSuccess(reply)
    if (!failed.value) rows.value = listOrEmpty(reply?.data)
  }

  /** False when the novel is known to have none. */
  async function mayBeSome(): Promise<boolean> {
    if (novelId()) await Promise.race([arriving, promiseTimeout(patience)])
    return loading.value || failed.value || rows.value.length > 0
  }

  return { rows, failed, loading, load, mayBeSome }
}

export type Volumes = ReturnType<typeof useVolumes>
