import { api } from '@/api'
import type { World } from '@/api/records/world'
import { useToggle } from '@/components/world/useToggle'

export const isFavorite = ({ is_favorite, is_favorited }: World) => Boolean(is_favorite ?? is_favorited)

/** The actions behind the like and favorite buttons of a world. They also update the counts beside the buttons. */
export function useReactions(worldview_id: number, world: () => World) {
  const common = {
    subject: world,
    load: (): Promise<World | undefined> =>
      api.getWorldviewDetail({ id: worldview_id }).then(
        ({ data }) => data,
        () => undefined,
      ),
  }
  const like = useToggle({
    ...common,
    action: '点赞',
    isOn: ({ is_liked }) => Boolean(is_liked),
    send: () => api.toggleWorldviewLike({ worldview_id }),
    update: ({ is_liked, like_count = 0 }) =>
      Object.assign(world(), { is_liked: Boolean(is_liked), like_count }),
  })
  const favorite = useToggle({
    ...common,
    action: '收藏',
    isOn: isFavorite,
    send: () => api.toggleWorldviewFavorite({ worldview_id }),
    update: ({ is_favorite, favorite_count = 0 }) =>
      Object.assign(world(), { is_favorite: Boolean(is_favorite), favorite_count }),
  })
  return { like, favorite }
}
