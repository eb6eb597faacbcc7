import { api } from '@/api'
import type { ApiError } from '@/api/records/reply'
import type { StoryDetail } from '@/api/records/world'
import { useToggle } from '@/components/world/useToggle'

const reasonOf = ({ code }: ApiError) => (Number(code) === 429 ? '操作太频繁，请 5 秒后再试' : '')

/** Whether the reader likes and keeps the story, which makes it more popular. */
export function useReactions(story: () => StoryDetail, change: (part: Partial<StoryDetail>) => void) {
  const heatIn = ({ heat }: Record<string, any>) => (typeof heat === 'number' ? { heat } : {})

  const like = useToggle({
    action: '点赞',
    send: () => api.toggleStoryLike({ story_id: story().id }),
    take: ({ is_liked, like_count = 0, ...data }) =>
      change({ is_liked: Boolean(is_liked), like_count, ...heatIn(data) }),
    failedText: '点赞失败，请稍后重试',
    reasonOf,
  })
  const favorite = useToggle({
    action: '收藏',
    send: () => api.toggleStoryFavorite({ story_id: story().id }),
    take: ({ is_favorite, is_favorited = is_favorite, favorite_count = 0, ...data }) =>
      change({
        is_favorited: Boolean(is_favorited ?? story().is_favorited),
        favorite_count,
        ...heatIn(data),
      }),
    failedText: '收藏失败，请稍后重试',
    reasonOf,
  })
  return { like, favorite }
}
