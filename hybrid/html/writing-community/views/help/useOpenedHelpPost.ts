import { shallowRef } from 'vue'
import type { ApiError } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { writingV2Request } from '../../request'
import type { HelpPostDetail } from './help-request'

async function fetchHelpPost(id: string | undefined): Promise<HelpPostDetail> {
  const post = await writingV2Request<HelpPostDetail>('detail', { id })
  if (!post?.help) throw new Error('没有找到这条求助')
  return post
}

/** Loads a request for help with its answers. If a later reload fails, the previous version stays visible. */
export function useOpenedHelpPost(id: string | undefined) {
  const post = shallowRef<HelpPostDetail>()
  const failure = shallowRef<ApiError>()
  const ifNewest = useNewestRequest()

  async function load() {
    failure.value = undefined
    try {
      post.value = (await ifNewest(fetchHelpPost(id))) ?? post.value
    } catch (error) {
      failure.value = error as ApiError
    }
  }

  return { post, failure, load }
}
