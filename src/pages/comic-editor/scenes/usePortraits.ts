import { reactive, type Ref } from 'vue'
import type { Portrait } from '@/api/records/oc-character'
import type { Id } from '@/api/records/reply'
import { rowsOrEmpty } from '@/api/replies'
import { resolveAssetUrl } from '@/shell/asset-url'
import { callComicAction } from '../calls/comic-action'
import { useAsked } from './useAsked'

export const portraitPicture = ({ portrait_thumb_url, portrait_url }: Partial<Portrait>) =>
  resolveAssetUrl(portrait_thumb_url || portrait_url)

export const portraitsPerPage = 20

interface PortraitQuestion {
  character: Id
  /** The portrait that holds now. */
  chosen: Id
}

/** The portraits of the comic's characters: listed page by page, and remembered to show which one was chosen. */
export function usePortraits(projectId: Ref<Id | undefined>) {
  const { question, ask, answer } = useAsked<PortraitQuestion, Id>()
  const pictures = reactive(new Map<string, string>())
  const asked = new Set<string>()

  async function listPortraits(character_id: Id, page = 1) {
    asked.add(`${character_id}`)
    const body = { project_id: projectId.value, character_id, page, per_page: portraitsPerPage }
    const reply = await callComicAction('list_character_portraits', body)
    const portraits = rowsOrEmpty<Portrait>(reply, 'portraits')
    for (const portrait of portraits) pictures.set(`${portrait.id}`, portraitPicture(portrait))
    return { portraits, total: Number(reply?.total) || portraits.length }
  }

  return {
    question,
    answer,
    /** Resolves with the portrait in which a character is to appear; undefined leaves it as it is. */
    choose: (character: Id, chosen: Id) => ask({ character, chosen }),
    listPortraits,
    /** Empty for a portrait that was not listed yet. */
    pictureOf: (portrait: Id) => pictures.get(`${portrait}`) ?? '',
    /** Asks for the first page of a character, once. */
    know(character: Id) {
      const key = `${character}`
      if (Number(character) && !asked.has(key)) listPortraits(character).catch(() => asked.delete(key))
    },
  }
}
