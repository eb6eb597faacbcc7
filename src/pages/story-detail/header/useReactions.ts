import { api } from '@/api'
import { refusalReason } from '@/api/outcomes'
import type { ApiError, ToggleReply } from '@/api/records/reply'
import type { StoryDetail } from '@/api/records/world'
import { useToggle } from '@/components/world/useToggle'
import { loadStory } from '../useStory'

const tooManyRequests = 429

const heatIn = ({ heat }: ToggleReply) => (typeof heat === 'number' ? { heat } : {})

/**
 * The like and favourite buttons of a story. Both also change its heat (热度, how popular the story is), so the new
 * value is taken from the reply.
 */
export function useReactions(
  story: () => StoryDetail,
  updateShownStory: (changes: Partial<StoryDetail>) => void,
) {
  const common = {
    subject: story,
    load: () => loadStory(story().id),
    reasonOf: (failure: ApiError) =>
      Number(failure.code ?? failure.response?.status) === tooManyRequests
        ? '操作太频繁，请 5 秒后再试'
        : refusalReason(failure, ''),
  }
  const like = useToggle({
    ...common,
    action: '点赞',
    isOn: ({ is_liked }) => Boolean(is_liked),
    send: () => api.toggleStoryLike({ story_id: story().id }),
    update: ({ is_liked, like_count = 0, ...data }) =>
      updateShownStory({ is_liked: Boolean(is_liked), like_count, ...heatIn(data) }),
    failedText: '点赞失败，请稍后重试',
  })
  const favorite = useToggle({
    ...common,
    action: '收藏',
    isOn: ({ is_favorited }) => Boolean(is_favorited),
    send: () => api.toggleStoryFavorite({ story_id: story().id }),
    update: ({
      is_favorite = story().is_favorited,
      is_favorited = is_favorite,
      favorite_count = 0,
      ...data
    }) => updateShownStory({ is_favorited: Boolean(is_favorited), favorite_count, ...heatIn(data) }),
    failedText: '收藏失败，请稍后重试',
  })
  return { like, favorite }
}
