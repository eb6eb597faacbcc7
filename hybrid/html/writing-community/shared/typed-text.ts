import { computed, reactive } from 'vue'
import { session } from '../session'

const kept = reactive(new Map<string, string>())

/**
 * A text that is being typed about something, such as a comment on a post. Another subject, Back and a slip beside its
 * form cost no words: they are there when it is about the same thing again.
 */
export function useTypedText(subject: () => string) {
  const key = () => `${session.userId} ${subject()}`
  return computed({
    get: () => kept.get(key()) ?? '',
    set: (text) => void (text ? kept.set(key(), text) : kept.delete(key())),
  })
}

/** As the service counts them: an emoji is one, and the blanks around a text are none. */
export const characterCount = (text: string) => [...text.trim()].length
