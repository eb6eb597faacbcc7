import { reactive, type Ref } from 'vue'
import type { Portrait } from '@/api/records/oc-character'
import type { Id } from '@/api/records/reply'
import { rowsOrEmpty } from '@/api/replies'
import { resolveAssetUrl } from '@/shell/asset-url'
import { callComicAction } from '../calls/comic-action'
import { useSheetChoice } from './useSheetChoice'

export const portraitPicture = ({ portrait_thumb_url, portrait_url }: Partial<Portrait>) =>
  resolveAssetUrl(portrait_thumb_url || portrait_url)

export const portraitsPerPage = 20

interface CurrentPortrait {
  characterId: Id
  chosenId: Id
}

/**
 * Remembers the image of each portrait by its id, because the pictures of the comic store only the ids of portraits.
 */
export function usePortraits(projectId: Ref<Id | undefined>) {
  const { openedFor, openFor, closeWith } = useSheetChoice<CurrentPortrait, Id>()
  const pictures = reactive(new Map<string, string>())
  const requestedCharacters = new Set<string>()

  async function loadPortraits(character_id: Id, page = 1) {
    requestedCharacters.add(`${character_id}`)
    const body = { project_id: projectId.value, character_id, page, per_page: portraitsPerPage }
    const reply = await callComicAction('list_character_portraits', body)
    const portraits = rowsOrEmpty<Portrait>(reply, 'portraits')
    for (const portrait of portraits) pictures.set(`${portrait.id}`, portraitPicture(portrait))
    return { portraits, total: Number(reply?.total) || portraits.length }
  }

  return {
    openedFor,
    closeWith,
    /**
     * Opens the portrait picker. Resolves with the id of the chosen portrait, or with undefined if the user closes
     * the picker.
     */
    pickPortrait: (characterId: Id, chosenId: Id) => openFor({ characterId, chosenId }),
    loadPortraits,
    /** Returns an empty text if the portrait was not loaded yet. */
    pictureOf: (portraitId: Id) => pictures.get(`${portraitId}`) ?? '',
    /** Loads the first page of a character's portraits, unless this was done before. */
    loadFirstPortraits(characterId: Id) {
      const key = `${characterId}`
      if (Number(characterId) && !requestedCharacters.has(key))
        loadPortraits(characterId).catch(() => requestedCharacters.delete(key))
    },
  }
}
