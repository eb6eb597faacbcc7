import { ref, shallowRef } from 'vue'
import type { ApiError } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { writingV2Request } from '../../../request'
import { isSamePost, type Manuscript } from '../manuscript'

export async function loadManuscript(id: unknown): Promise<Manuscript> {
  const post = await writingV2Request<Manuscript>('detail', { id })
  if (post?.kind !== 'manuscript') throw new Error('没有找到这篇稿件')
  return post
}

/**
 * Loads the details of a manuscript: its text, comments and votes. The list through which the reader swipes does not
 * contain them.
 */
export function useManuscriptDetail() {
  const manuscript = shallowRef<Manuscript>()
  const loading = ref(false)
  /** The reason why the last request failed; empty if it did not. */
  const loadFailure = ref('')
  const ifNewest = useNewestRequest()
  let currentRequest: { id: unknown; result: Promise<boolean> } | undefined

  async function requestDetail(id: unknown): Promise<boolean> {
    loading.value = true
    loadFailure.value = ''
    try {
      const post = await ifNewest(loadManuscript(id))
      if (!post) return false
      manuscript.value = post
    } catch (error) {
      loadFailure.value = (error as ApiError).message
    }
    loading.value = false
    currentRequest = undefined
    return !loadFailure.value
  }

  /**
   * Loads the details of a manuscript and resolves with true if that succeeded. Details that are already loaded or
   * loading are requested again only with `force`.
   */
  function loadReelDetail(row: Manuscript | undefined, force = false): Promise<boolean> {
    if (!row) return Promise.resolve(false)
    const isLoaded = isSamePost(manuscript.value, row)
    if (!force && isLoaded) return Promise.resolve(true)
    if (!force && currentRequest && isSamePost(currentRequest, row)) return currentRequest.result
    if (!isLoaded) manuscript.value = undefined
    currentRequest = { id: row.id, result: requestDetail(row.id) }
    return currentRequest.result
  }

  /** Stores details that the caller has already loaded, so that they are not requested again. */
  const setManuscript = (post: Manuscript | undefined) => void (manuscript.value = post)

  return { manuscript, loading, loadFailure, loadReelDetail, setManuscript }
}
