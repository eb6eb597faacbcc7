import { shallowReactive, shallowRef } from 'vue'
import { draftStore, type DraftStore } from '@/composables/draft-store'
import { textDraftIn } from '@/composables/useTextDraft'

const ofGuest = shallowReactive(new Map<unknown, string>())
const words = shallowRef<DraftStore<string>>(ofGuest)

/**
 * A text that is being typed about something, such as a comment on a post. Another subject, Back and a slip beside its
 * form cost no words: they are there when it is about the same thing again. Nor does the login that a guest needs to
 * send them.
 */
export const useCommunityTextDraft = (subject: () => string) => textDraftIn(() => words.value, subject)

/** From now on a user finds their own words, and those that they have typed as a guest. */
export function switchDraftsTo(user: number) {
  const own = draftStore<string>('community', user)
  words.value = {
    get: (subject) => ofGuest.get(subject) ?? own.get(subject),
    set(subject, text) {
      ofGuest.delete(subject)
      own.set(subject, text)
    },
    delete(subject) {
      ofGuest.delete(subject)
      own.delete(subject)
    },
  }
}

/** Before somebody else uses these pages. */
export const clearGuestDrafts = () => ofGuest.clear()

/** As the service counts them: an emoji is one, and the blanks around a text are none. */
export const characterCount = (text: string) => [...text.trim()].length
