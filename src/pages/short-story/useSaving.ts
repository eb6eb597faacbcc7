import { ref, type Ref } from 'vue'
import type { ShortStory } from '@/api/records/novel'
import { saveInOrder } from '@/components/editor/save-in-order'
import type { EditorText } from '@/components/editor/useEditorText'
import { useStillWanted } from '@/composables/useStillWanted'
import { showNotice } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { friendlyShortStoryError, sendStoryRequest } from './story-requests'

export function useSaving(storyId: string, story: Ref<ShortStory | null>, editor: EditorText) {
  const saving = ref(false)
  const isWanted = useStillWanted()

  /**
   * Returns whether the service has saved the text. Nothing is saved before the story has loaded, because the empty
   * editor would overwrite its text.
   */
  async function saveStoryText(): Promise<boolean> {
    if (!story.value || saving.value) return false
    if (editor.isAiBusy.value) {
      showNotice('正文还在生成，请稍候再保存', 'info')
      return false
    }
    const toSave = editor.dataToSave()!
    saving.value = true
    try {
      const data = { novel_id: storyId, content: toSave.text }
      await saveInOrder(`story:${storyId}`, () =>
        sendStoryRequest('novel.php?action=update_short_story_content', { data }, '保存失败'),
      )
      editor.markSaved(toSave)
      if (isWanted()) showNotice('保存成功')
      return true
    } catch (failure: any) {
      editor.markSaveFailed(toSave, failure)
      if (isWanted() && hasLoginToken()) showNotice(friendlyShortStoryError(failure.message), 'error')
      return false
    } finally {
      saving.value = false
    }
  }

  return { saving, saveStoryText }
}
