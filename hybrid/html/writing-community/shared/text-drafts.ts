import { shallowReactive, shallowRef } from 'vue'
import { draftStore, type DraftStore } from '@/composables/draft-store'
import { textDraftIn } from '@/composables/useTextDraft'

const guestDrafts = shallowReactive(new Map<unknown, string>())
const drafts = shallowRef<DraftStore<string>>(guestDrafts)

/**
 * A text that the user is typing, such as a comment. Each `subject` has its own text, which is kept until it is sent
 * or deleted, even if the user closes the form. What guests have typed is still there after they have signed in.
 */
export const useCommunityTextDraft = (subject: () => string) => textDraftIn(() => drafts.value, subject)

/**
 * Call this after a login: from now on, drafts are stored for this user. Texts that were typed before the login are
 * still found, and move to the user when they are edited.
 */
export function switchDraftsTo(userId: number) {
  const userDrafts = draftStore<string>('community', userId)
  drafts.value = {
    get: (subject) => guestDrafts.get(subject) ?? userDrafts.get(subject),
    set(subject, text) {
      guestDrafts.delete(subject)
      userDrafts.set(subject, text)
    },
    delete(subject) {
      guestDrafts.delete(subject)
      userDrafts.delete(subject)
    },
  }
}

/** Deletes the drafts of a guest. Call this before another user can see them. */
export const clearGuestDrafts = () => guestDrafts.clear()

/**
 * Returns the length of a text as the service counts it: an emoji counts as one, and spaces around the text do not
 * count.
 */
export const characterCount = (text: string) => [...text.trim()].length
