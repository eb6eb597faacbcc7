import { getCurrentScope, reactive } from 'vue'
import type { GuguPlay } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { createUnsavedBackup } from '@/composables/useUnsavedBackup'
import { onHide } from '@/platform/page-hooks'

export type Wishes = Record<string, string>

/** What was sent, and neither taken nor refused as far as anybody knows. */
export interface Sent {
  client_token: string
  portrait_id: Id
  params: Wishes
}

interface Kept {
  params: Wishes
  sent: Sent | null
}
export interface Draft extends Kept {
  /** The wishes that the service has, as JSON: nothing of them is lost with the app. */
  taken: string
  keep: () => void
}

const isTaken = ({ params, taken }: Draft) => JSON.stringify(params) === taken

/**
 * What a user wishes for each adventure. It outlives the dialog, since the answer to what was paid for may come later,
 * and the app, since the way to a purchase closes the page.
 */
export function useDrafts(characterId: Id) {
  const drafts = new Map<string, Draft>()
  const scope = getCurrentScope()!
  onHide(() => drafts.forEach((draft) => draft.keep()))

  function begin(playId: string): Draft {
    const draft: Draft = reactive({ params: {}, sent: null, taken: '', keep: () => {} })
    const what = (): Kept | null => {
      const { params, sent } = draft
      const isFilled = !isTaken(draft) && Object.values(params).some(Boolean)
      return isFilled || sent ? { params, sent } : null
    }
    const unsaved = scope.run(() => createUnsavedBackup<Kept>('gugu_play', `${characterId}:${playId}`, what))!
    Object.assign(draft, unsaved.read(), { keep: unsaved.store })
    unsaved.start()
    return draft
  }

  return ({ id }: GuguPlay): Draft => {
    const key = String(id)
    const draft = drafts.get(key) ?? begin(key)
    drafts.set(key, draft)
    if (isTaken(draft)) draft.params = {}
    return draft
  }
}
