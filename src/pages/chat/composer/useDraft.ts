import { computed, ref, shallowRef } from 'vue'
import { toDraftParts, toUserMessage, type DraftImage, type UserMessage } from './user-message'

/** The text and the image that the user has not sent yet. */
export function useDraft() {
  const text = ref('')
  const image = shallowRef<DraftImage>()
  /** What the user had typed before a suggestion replaced it. */
  let replacedText: string | undefined
  let suggestedText = ''

  function insertSuggestion(suggestion: string) {
    replacedText ??= text.value
    text.value = suggestedText = suggestion
  }

  function restoreReplacedText() {
    if (replacedText !== undefined) text.value = replacedText
    replacedText = undefined
  }

  /** Removes a sent message from the draft. If the user has changed the text or the image since, the change stays. */
  function clearSent(message: UserMessage) {
    const sent = toDraftParts(message)
    if (image.value?.url === sent.image?.url) image.value = undefined
    if (text.value.trim() !== sent.text) return
    text.value = ''
    restoreReplacedText()
  }

  /**
   * If a message could not be sent, puts it into the input field again, unless the user has entered something new.
   */
  function restoreUnsent(message: UserMessage) {
    const unsent = toDraftParts(message)
    text.value ||= unsent.text
    image.value ??= unsent.image
  }

  return {
    text,
    /**
     * Returns the text that the user has typed, even if a suggestion that the user tapped has replaced it in the
     * field.
     */
    typedText: () => (text.value === suggestedText ? (replacedText ?? suggestedText) : text.value),
    image,
    message: computed(() => toUserMessage(text.value, image.value)),
    insertSuggestion,
    restoreReplacedText,
    clearSent,
    restoreUnsent,
  }
}

export type Draft = ReturnType<typeof useDraft>
