import { nextTick, ref } from 'vue'
import { api } from '@/api'
import { creationRefusalWords, incompleteText } from '@/api/failure-words'
import { creationErrorText } from '@/components/creation/creation-error'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { hideKeyboard } from '@/platform/system'
import { tellFailedRun } from '@/shell/failed-run'

/** Has the service write a text. It joins what stands in the editor when it comes. */
export function useGeneration(append: (text: string) => void) {
  const generating = ref(false)
  const isWanted = useStillWanted()

  async function request(wish: object) {
    let text = ''
    let isWhole = false
    let failure: unknown
    const fail = (reason: unknown) => void (failure ??= reason)
    const add = (piece: string) => void (text += piece)
    await api.generateContentStream(wish, add, () => (isWhole = true), fail).catch(fail)
    return { text, failure: isWhole && text ? undefined : (failure ?? incompleteText) }
  }

  /** True when the whole text has come. A part of one stays as well. */
  async function generate(wish: object): Promise<boolean> {
    if (generating.value) return false
    generating.value = true
    const { text, failure } = await request(wish)
    if (!isWanted()) return false
    if (text) {
      // An input method that is still composing would write over it.
      hideKeyboard()
      await nextTick()
      append(text)
    }
    generating.value = false
    if (failure === undefined) showToast({ title: '生成成功', icon: 'success' })
    else {
      const message = creationErrorText(failure, '生成失败')
      void tellFailedRun({ message, words: creationRefusalWords, isWanted, say: showToast })
    }
    return failure === undefined
  }

  return { generating, generate }
}

export type Generation = ReturnType<typeof useGeneration>
