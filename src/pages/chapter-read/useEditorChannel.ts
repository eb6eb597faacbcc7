import { usePage } from '@/platform/page-hooks'

/**
 * The messages between this page and the chapter form, if that form has opened it. AI writes a new text on this page.
 * Once the text is saved, the form shows it.
 */
export function useEditorChannel() {
  const { query, opener } = usePage()
  const editorChannel = query.assistantFrom === 'editor' ? opener : undefined

  return {
    isOpenedByEditor: editorChannel !== undefined,

    /** Receives the unsaved text of the chapter form, the page from which the user has opened this one. */
    onUnsavedText: (callback: (text: string) => void) => editorChannel?.on('unsavedText', callback),

    /**
     * Calls `start` when the form asks AI to rewrite the chapter. `advice` is what the user has selected from AI's
     * review of the old text. Further messages are ignored.
     */
    onAdvice(start: (advice: unknown) => void) {
      let isStarted = false
      editorChannel?.on('assistantRegenerate', (advice) => {
        if (!isStarted) start(advice)
        isStarted = true
      })
    },

    sendSavedText: (id: unknown, content: string) =>
      editorChannel?.emit('assistantRegenerated', { id, content }),
  }
}
