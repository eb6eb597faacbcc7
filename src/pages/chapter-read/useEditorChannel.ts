import { usePage } from '@/platform/page-hooks'

/** The chapter editor sends its author here for a whole new text, and takes over whatever is saved here. */
export function useEditorChannel() {
  const { query, opener } = usePage()
  const editorChannel = query.assistantFrom === 'editor' ? opener : undefined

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

    tellSaved: (id: unknown, content: string) => editorChannel?.emit('assistantRegenerated', { id, content }),
  }
}
