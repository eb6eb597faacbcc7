import { usePage } from '@/platform/page-hooks'

/**
 * Connects this page with the chapter form (the page `chapter-edit`), if the user has come from there to let AI
 * rewrite the chapter. The form sends the user's wishes. This page sends back AI's new text once it is saved.
 */
export function useEditorChannel() {
  const { query, opener } = usePage()
  const editorChannel = query.assistantFrom === 'editor' ? opener : undefined

  return {
    isOpenedByEditor: editorChannel !== undefined,

    /** Calls `callback` with the text that the user has typed in the chapter form, but has not saved there. */
    onUnsavedText: (callback: (text: string) => void) => editorChannel?.on('unsavedText', callback),

    /**
     * Calls `start` when the chapter form asks for a new text from AI. `advice` is the advice of the writing
     * assistant that the user has selected. Only the first such request counts.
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
