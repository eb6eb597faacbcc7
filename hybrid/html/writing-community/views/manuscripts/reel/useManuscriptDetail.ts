import { ref, shallowRef } from 'vue'
import type { ApiError } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { writingV2Request } from '../../../request'
import { isSame, type Manuscript } from '../manuscript'

export async function askManuscript(id: unknown): Promise<Manuscript> {
  const post = await writingV2Request<Manuscript>('detail', { id })
  if (post?.kind !== 'manuscript') throw new Error('没有找到这篇稿件')
  return post
}

/** The manuscript of the shown card, with its text, comments and votes. */
export function useOpened() {
  const item = shallowRef<Manuscript>()
  const loading = ref(false)
  /** Why it could not be loaded. */
  const failure = ref('')
  const newest = useNewestRequest()
  let asked: { id: unknown; answer: Promise<boolean> } | undefined

  async function ask(id: unknown): Promise<boolean> {
    loading.value = true
    failure.value = ''
    try {
      const post = await newest(askManuscript(id))
      if (!post) return false
      item.value = post
    } catch (error) {
      failure.value = (error as ApiError).message
    }
    loading.value = false
    asked = undefined
    return !failure.value
  }

  /** True when it is there. What is there already, or on its way, is asked for again only by `force`. */
  function loadReelDetail(row: Manuscript | undefined, force = false): Promise<boolean> {
    if (!row) return Promise.resolve(false)
    const isThere = isSame(item.value, row)
    if (!force && isThere) return Promise.resolve(true)
    if (!force && asked && isSame(asked, row)) return asked.answer
    if (!isThere) item.value = undefined
    asked = { id: row.id, answer: ask(row.id) }
    return asked.answer
  }

  /** What has come in another way. */
  const take = (post: Manuscript | undefined) => void (item.value = post)

  return { item, loading, failure, loadReelDetail, take }
}
