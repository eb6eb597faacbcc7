import { reactive, shallowReactive } from 'vue'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import type { Dimension } from './dimensions'

export const longestScene = 30_000

/** What is to be analysed, as its author has typed or picked it. */
export function useInputs() {
  const scene = reactive({
    method: 'paste' as 'paste' | 'upload',
    text: '',
    dimension: 'opening' as Dimension,
  })
  const book = reactive({ title: '', author: '', platform: '' })
  /** These have been analysed: nothing is lost with them. */
  const done = shallowReactive({ text: '', title: '' })

  // The way to a purchase closes the page.
  const unsaved = useUnsavedBackup('book_analysis', '', () => {
    const text = scene.text === done.text ? '' : scene.text
    const isBookLeft = (book.title || book.author) && book.title !== done.title
    return text || isBookLeft ? { text, book: isBookLeft ? { ...book } : {} } : null
  })

  function restore() {
    const kept = unsaved.read()
    scene.text = kept?.text ?? ''
    Object.assign(book, kept?.book)
    unsaved.start()
  }

  function settle(kind: 'scene' | 'full') {
    if (kind === 'scene') done.text = scene.text
    else done.title = book.title
  }

  return { scene, book, restore, settle }
}

export type Inputs = ReturnType<typeof useInputs>
