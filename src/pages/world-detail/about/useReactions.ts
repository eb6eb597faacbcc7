import { api } from '@/api'
import type { World } from '@/api/records/world'
import { useToggle } from '@/components/world/useToggle'

/** Whether the reader likes and keeps the world. */
export function useReactions(worldview_id: number, world: () => World) {
  const like = useToggle({
    action: '点赞',
    send: () => api.toggleWorldviewLike({ worldview_id }),
    take: ({ is_liked, like_count = 0 }) =>
      Object.assign(world(), { is_liked: Boolean(is_liked), like_count }),
  })
  const favorite = useToggle({
    action: '收藏',
    send: () => api.toggleWorldviewFavorite({ worldview_id }),
    take: ({ is_favorite, favorite_count = 0 }) =>
      Object.assign(world(), { is_favorite: Boolean(is_favorite), favorite_count }),
  })
  return { like, favorite }
}
