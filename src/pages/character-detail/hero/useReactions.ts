import { api } from '@/api'
import type { ToggleReply } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import { useToggle } from '@/components/world/useToggle'
import { showToast } from '@/platform/dialogs'
import type { CharacterState, DetailWithColour } from '../useCharacter'

const heatIfSent = ({ heat }: ToggleReply) => ((heat ?? '') === '' ? {} : { heat })

/**
 * The like and favourite buttons of a character. Both change its popularity (`heat`), and may earn points (咕咕值) for
 * the user.
 */
export function useReactions(characterState: CharacterState) {
  const commonOptions = {
    subject: (): Partial<DetailWithColour> => characterState.detail!,
    async load(): Promise<Partial<DetailWithColour> | undefined> {
      const reply = await api.getCharacterDetail({ character_id: characterState.id }).catch(() => null)
      const found = replyData(reply)
      characterState.gugu.points.merge(found.gugu)
      return found.character && { ...found.character, ...found }
    },
    failedText: '操作失败，请重试',
    showFailure: showToast,
  }
  const like = useToggle({
    ...commonOptions,
    action: '点赞',
    isOn: ({ is_liked }) => Boolean(is_liked),
    send: () => api.toggleCharacterLike({ character_id: characterState.id }),
    update({ is_liked, like_count, ...data }) {
      characterState.mergeDetail({
        is_liked: Boolean(is_liked),
        character: { like_count, ...heatIfSent(data) },
      })
      characterState.gugu.addAwardFrom(data)
    },
  })
  const favorite = useToggle({
    ...commonOptions,
    action: '收藏',
    isOn: ({ is_favorite }) => Boolean(is_favorite),
    send: () => api.toggleCharacterFavorite({ character_id: characterState.id }),
    update({ is_favorite, favorite_count, ...data }) {
      characterState.mergeDetail({
        is_favorite: Boolean(is_favorite),
        character: { favorite_count, ...heatIfSent(data) },
      })
      characterState.gugu.addAwardFrom(data)
    },
  })
  return { like, favorite }
}
