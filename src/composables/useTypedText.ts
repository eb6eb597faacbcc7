import { computed } from 'vue'
import { typedWords, type TypedWords } from './typed-words'

/**
 * A text that is being typed about something, such as a comment: a ref that survives its page and the app. Emptied, it
 * is given up.
 *
 *     const { text, send } = useTypedText('rating', () => library.id)
 *     if (await send((rating) => post(rating))) close()
 */
export function useTypedText(kind: string, subject?: () => unknown) {
  const words = typedWords<string>(kind)
  return typedTextIn(() => words, subject)
}

/** The same for words that change their owner while the text stands there. */
export function typedTextIn(words: () => TypedWords<string>, subject: () => unknown = () => '') {
  const text = computed({
    get: () => words().get(subject()) ?? '',
    set: (typed) => (typed ? words().set(subject(), typed) : words().delete(subject())),
  })

  /** Resolves with what `request` does. Once that is true the text is gone, whatever its author has turned to since. */
  async function send<Taken>(request: (text: string) => Promise<Taken>): Promise<Taken> {
    const [place, about, sent] = [words(), subject(), text.value]
    const isTaken = await request(sent)
    if (isTaken && place.get(about) === sent) place.delete(about)
    return isTaken
  }

  return { text, send }
}
