import { ref } from 'vue'
import { accepted, replyText } from '@/api/replies'
import { addEntryOnce } from '@/components/libraries/add-entry'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { refusalOf } from '../refusal-of'
import { readScene } from '../records/sections'
import type { Records } from '../records/useRecords'

/** Puts the style of an analysed scene into the private library. */
export function useStyleSaving({ record, resultOpen }: Records) {
  const saving = ref(false)
  const savedOpen = ref(false)
  const addEntry = addEntryOnce()

  async function saveStyleToLibrary() {
    const { style: name, config: content } = readScene(record.value?.result)
    if (!name || !content) return showToast('写作风格或私有库配置建议为空，无法保存')
    if (saving.value) return
    saving.value = true
    const reply = await addEntry({ name, content, type: 'style' }).catch(refusalOf('保存失败，请重试'))
    saving.value = false
    if (accepted(reply)) savedOpen.value = true
    else showToast(replyText(reply, '保存失败'))
  }

  function visitLibrary() {
    savedOpen.value = false
    resultOpen.value = false
    void navigateTo('/pages/private-library/private-library', { tab: 'styles' })
  }

  return { saving, savedOpen, saveStyleToLibrary, visitLibrary }
}

export type StyleSaving = ReturnType<typeof useStyleSaving>
