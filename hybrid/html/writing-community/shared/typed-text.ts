import { computed, reactive } from 'vue'

const kept = reactive(new Map<string, string>())

/**
 * A text that is being typed about something, such as a comment on a post. Another subject, Back and a slip beside its
 * form cost no words: they are there when it is about the same thing again. Nor does the login that a guest needs to
 * send them.
 */
export function useTypedText(subject: () => string) {
  return computed({
    get: () => kept.get(subject()) ?? '',
    set: (text) => void (text ? kept.set(subject(), text) : kept.delete(subject())),
  })
}

/** Before somebody else uses these pages. */
export const forgetTyped = () => kept.clear()

/** As the service counts them: an emoji is one, and the blanks around a text are none. */
export const characterCount = (text: string) => [...text.trim()].length
