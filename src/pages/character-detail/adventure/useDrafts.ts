import { getCurrentScope, reactive } from 'vue'
import type { GuguPlay } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { createUnsavedBackup } from '@/composables/useUnsavedBackup'
import { onHide } from '@/platform/page-hooks'

export type ParamValues = Record<string, string>

/** A request to generate an image. */
export interface SentRequest {
  client_token: string
  portrait_id: Id
  params: ParamValues
}

interface StoredDraft {
  params: ParamValues
  /** The portrait in the last request. Empty once the service has accepted that request. */
  portraitId: Id
  /** The requests for which no reply has shown yet whether the service has accepted them. The latest is the last. */
  sent: SentRequest[]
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
 * What the user has entered for each adventure, and the requests without a reply. Both are kept when the dialog
 * closes, so that a retry is not charged again. They are also stored on the device, because the page closes when the
 * user buys credits.
 */
export function useDrafts(characterId: Id) {
  const drafts = new Map<string, Draft>()
  const scope = getCurrentScope()!
  onHide(() => drafts.forEach((draft) => draft.store()))

  function createDraft(adventureId: string): Draft {
    const draft: Draft = reactive({
      params: {},
      portraitId: '',
      sent: [],
      acceptedParams: '',
      store: () => {},
    })
    const getUnsaved = (): StoredDraft | null => {
      const { params, portraitId, sent } = draft
      const isFilled = !hasAcceptedParams(draft) && Object.values(params).some(Boolean)
      return isFilled || sent.length ? { params, portraitId, sent } : null
    }
    const backup = scope.run(() =>
      createUnsavedBackup<StoredDraft>('gugu_play', `${characterId}:${adventureId}`, getUnsaved),
    )!
    const stored = backup.read()
    // An earlier version of the app stored one request, or null, in place of the list, and no `portraitId`.
    const sent = [stored?.sent ?? []].flat()
    Object.assign(draft, { portraitId: sent[0]?.portrait_id }, stored, { sent, store: backup.store })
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
