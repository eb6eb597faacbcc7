import { getCurrentScope, reactive } from 'vue'
import type { GuguPlay } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { createUnsavedBackup } from '@/composables/useUnsavedBackup'
import { onHide } from '@/platform/page-hooks'

export type ParamValues = Record<string, string>

/** The last request to generate an image. It is stored until a reply shows whether the service has accepted it. */
export interface SentRequest {
  client_token: string
  portrait_id: Id
  params: ParamValues
}

interface StoredDraft {
  params: ParamValues
  /** The last request, until a reply shows whether the service has accepted it. */
  sent: SentRequest | null
}
export interface Draft extends StoredDraft {
  /**
   * The user's entries (`params`) for the last adventure that the service has accepted, as JSON. They were used, so
   * they need no backup.
   */
  acceptedParams: string
  store: () => void
}

const hasAcceptedParams = ({ params, acceptedParams }: Draft) => JSON.stringify(params) === acceptedParams

/**
 * What the user has entered for each adventure, and the last request without a reply. Both are kept when the dialog
 * closes, so that a retry is not charged again. They are also stored on the device, because the page closes when the
 * user buys credits.
 */
export function useDrafts(characterId: Id) {
  const drafts = new Map<string, Draft>()
  const scope = getCurrentScope()!
  onHide(() => drafts.forEach((draft) => draft.store()))

  function createDraft(adventureId: string): Draft {
    const draft: Draft = reactive({ params: {}, sent: null, acceptedParams: '', store: () => {} })
    const getUnsaved = (): StoredDraft | null => {
      const { params, sent } = draft
      const isFilled = !hasAcceptedParams(draft) && Object.values(params).some(Boolean)
      return isFilled || sent ? { params, sent } : null
    }
    const backup = scope.run(() =>
      createUnsavedBackup<StoredDraft>('gugu_play', `${characterId}:${adventureId}`, getUnsaved),
    )!
    Object.assign(draft, backup.read(), { store: backup.store })
    backup.start()
    return draft
  }

  return ({ id }: GuguPlay): Draft => {
    const key = String(id)
    const draft = drafts.get(key) ?? createDraft(key)
    drafts.set(key, draft)
    if (hasAcceptedParams(draft)) draft.params = {}
    return draft
  }
}
