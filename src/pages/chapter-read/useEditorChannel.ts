import { usePage } from '@/platform/page-hooks'

/** The chapter editor sends its author here for a whole new text and takes it over once it is saved. */
export function useEditorChannel() {
  const { query, opener } = usePage()
  const editorChannel = query.assistantFrom === 'editor' ? opener : undefined
  let notifyEditorOnSave = false

  return {
    isWaiting: editorChannel !== undefined,

    /** What its author has typed there and not saved. */
    onUnsavedText: (take: (text: string) => void) => editorChannel?.on('unsavedText', take),

    /** Calls back once, with the advice that the new text is to follow. */
    onAdvice(start: (advice: unknown) => void) {
      let isTaken = false
      editorChannel?.on('assistantRegenerate', (advice) => {
        if (!isTaken) start(advice)
        isTaken = true
      })
    },

    expectNewText: () => void (notifyEditorOnSave = true),

    tellSaved(id: unknown, content: string) {
      if (notifyEditorOnSave) editorChannel?.emit('assistantRegenerated', { id, content })
      notifyEditorOnSave = false
    },
  }
}
