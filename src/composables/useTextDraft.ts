import { computed } from 'vue'
import { draftStore, type DraftStore } from './draft-store'

/**
 * A text field whose content is stored on the device until it is sent, such as a comment. `subject` is what the text is
 * about.
 *
 *     const { text, send } = useTextDraft('rating', () => library.id)
 *     if (await send((rating) => post(rating))) close()
 */
export function useTextDraft(kind: string, subject?: () => unknown) {
  const drafts = draftStore<string>(kind)
  return textDraftIn(() => drafts, subject)
}

/** Like `useTextDraft`, but with a given store. `drafts` may return another store after the user has signed in. */
export function textDraftIn(drafts: () => DraftStore<string>, subject: () => unknown = () => '') {
  const text = computed({
    get: () => drafts().get(subject()) ?? '',
    set: (typed) => (typed ? drafts().set(subject(), typed) : drafts().delete(subject())),
  })

  /** Sends the text with `request`. If that resolves with true, the draft is deleted, unless it was changed meanwhile. */
  async function send<Result>(request: (text: string) => Promise<Result>): Promise<Result> {
    const [store, sentSubject, sentText] = [drafts(), subject(), text.value]
    const isSent = await request(sentText)
    if (isSent && store.get(sentSubject) === sentText) store.delete(sentSubject)
    return isSent
  }

  return { text, send }
}
