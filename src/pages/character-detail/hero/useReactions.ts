import { api } from '@/api'
import type { ToggleReply } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import { useToggle } from '@/components/world/useToggle'
import { showToast } from '@/platform/dialogs'
import type { Visit, Visited } from '../useCharacter'

const heatIn = ({ heat }: ToggleReply) => ((heat ?? '') === '' ? {} : { heat })

/** Whether the reader likes and keeps somebody, which makes them more popular. */
export function useReactions(visit: Visit) {
  const common = {
    subject: (): Partial<Visited> => visit.visited!,
    async load(): Promise<Partial<Visited> | undefined> {
      const reply = await api.getCharacterDetail({ character_id: visit.id }).catch(() => null)
      const found = replyData(reply)
      visit.gugu.points.take(found.gugu)
      return found.character && { ...found.character, ...found }
    },
    failedText: '操作失败，请重试',
    showFailure: showToast,
  }
  const like = useToggle({
    ...common,
    action: '点赞',
    isOn: ({ is_liked }) => Boolean(is_liked),
    send: () => api.toggleCharacterLike({ character_id: visit.id }),
    update({ is_liked, like_count, ...data }) {
      visit.change({ is_liked: Boolean(is_liked), character: { like_count, ...heatIn(data) } })
      visit.gugu.award(data)
    },
  })
  const favorite = useToggle({
    ...common,
    action: '收藏',
    isOn: ({ is_favorite }) => Boolean(is_favorite),
    send: () => api.toggleCharacterFavorite({ character_id: visit.id }),
    update({ is_favorite, favorite_count, ...data }) {
      visit.change({ is_favorite: Boolean(is_favorite), character: { favorite_count, ...heatIn(data) } })
      visit.gugu.award(data)
    },
  })
  return { like, favorite }
}
