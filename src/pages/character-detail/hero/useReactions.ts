import { api } from '@/api'
import type { ToggleReply } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import { useToggle } from '@/components/world/useToggle'
import { showToast } from '@/platform/dialogs'
import type { CharacterPage, DetailWithTone } from '../useCharacter'

const heatIfSent = ({ heat }: ToggleReply) => ((heat ?? '') === '' ? {} : { heat })

/**
 * The like and favourite buttons of a character. Both change its popularity (`heat`), and may earn points (咕咕值) for
 * the user.
 */
export function useReactions(characterPage: CharacterPage) {
  const commonOptions = {
    subject: (): Partial<DetailWithTone> => characterPage.detail!,
    async load(): Promise<Partial<DetailWithTone> | undefined> {
      const reply = await api.getCharacterDetail({ character_id: characterPage.id }).catch(() => null)
      const found = replyData(reply)
      characterPage.gugu.points.merge(found.gugu)
      return found.character && { ...found.character, ...found }
    },
    failedText: '操作失败，请重试',
    showFailure: showToast,
  }
  const like = useToggle({
    ...commonOptions,
    action: '点赞',
    isOn: ({ is_liked }) => Boolean(is_liked),
    send: () => api.toggleCharacterLike({ character_id: characterPage.id }),
    update({ is_liked, like_count, ...data }) {
      characterPage.update({ is_liked: Boolean(is_liked), character: { like_count, ...heatIfSent(data) } })
      characterPage.gugu.award(data)
    },
  })
  const favorite = useToggle({
    ...commonOptions,
    action: '收藏',
    isOn: ({ is_favorite }) => Boolean(is_favorite),
    send: () => api.toggleCharacterFavorite({ character_id: characterPage.id }),
    update({ is_favorite, favorite_count, ...data }) {
      characterPage.update({
        is_favorite: Boolean(is_favorite),
        character: { favorite_count, ...heatIfSent(data) },
      })
      characterPage.gugu.award(data)
    },
  })
  return { like, favorite }
}
