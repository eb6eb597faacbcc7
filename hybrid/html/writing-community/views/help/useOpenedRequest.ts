import { shallowRef } from 'vue'
import type { ApiError } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { writingV2Request } from '../../request'
import type { HelpRequest } from './help-request'

async function ask(id: string | undefined): Promise<HelpRequest> {
  const post = await writingV2Request<HelpRequest>('detail', { id })
  if (!post?.help) throw new Error('没有找到这条求助')
  return post
}

/** One request with its answers. Once it is there, it stays when it cannot be loaded again. */
export function useOpenedRequest(id: string | undefined) {
  const post = shallowRef<HelpRequest>()
  /** Why it could not be loaded. */
  const failure = shallowRef<ApiError>()
  const newest = useNewestRequest()

  async function load() {
    failure.value = undefined
    try {
      post.value = (await newest(ask(id))) ?? post.value
    } catch (error) {
      failure.value = error as ApiError
    }
  }

  return { post, failure, load }
}
