import { reactive, shallowReactive } from 'vue'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import type { Dimension } from './dimensions'

export const maxSceneLength = 30_000

/** The user's input for an analysis: the text of a scene, or the details of a book. */
export function useInputs() {
  const scene = reactive({
    method: 'paste' as 'paste' | 'upload',
    text: '',
    dimension: 'opening' as Dimension,
  })
  const book = reactive({ title: '', author: '', platform: '' })
  /**
   * The scene text and book title that were analysed last. The results are stored, so the backup of unfinished input
   * (below) leaves this text and title out.
   */
  const analysed = shallowReactive({ text: '', title: '' })

  // The page closes if the user goes to buy credits, so unfinished input is stored on the device.
  const backup = useUnsavedBackup('book_analysis', '', () => {
    const text = scene.text === analysed.text ? '' : scene.text
    const isBookUnfinished = (book.title || book.author) && book.title !== analysed.title
    return text || isBookUnfinished ? { text, book: isBookUnfinished ? { ...book } : {} } : null
  })

  function restore() {
    const storedInputs = backup.read()
    scene.text = storedInputs?.text ?? ''
    Object.assign(book, storedInputs?.book)
    backup.start()
  }

  function markAnalysed(kind: 'scene' | 'full') {
    if (kind === 'scene') analysed.text = scene.text
    else analysed.title = book.title
  }

  return { scene, book, restore, markAnalysed }
}

export type Inputs = ReturnType<typeof useInputs>
