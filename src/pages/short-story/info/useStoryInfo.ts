import { computed, ref, watchEffect } from 'vue'
import type { ShortStory } from '@/api/records/novel'
import { useStillWanted } from '@/composables/useStillWanted'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import { hasLoginToken } from '@/shell/login-gates'
import { friendlyShortStoryError, sendStoryRequest } from '../story-requests'
import { useStoryWorkspace } from '../workspace'

const infoOf = ({ title, author_name, category, target_words, ...texts }: Partial<ShortStory>) => ({
  title: title ?? '',
  author_name: author_name ?? '',
  category: category ?? '',
  target_words: target_words || ('' as const),
  idea: texts.idea ?? '',
  story_background: texts.story_background ?? '',
  main_plot: texts.main_plot ?? '',
})
type Info = ReturnType<typeof infoOf>

/**
 * The form for the title, category, outline and other details of the story. Unsaved changes are restored on the next
 * visit.
 */
export function useStoryInfo() {
  const { storyId, story, wordCount, hasUnsavedInfo, updateShownStory, showStoryToast } = useStoryWorkspace()
  const savedInfo = computed(() => infoOf(story.value ?? {}))
  const form = ref<Info>({ ...savedInfo.value })
  const saving = ref(false)
  const isWanted = useStillWanted()

  function changedFields() {
    const fields = Object.keys(form.value) as (keyof Info)[]
    const changedNames = fields.filter((field) => form.value[field] !== savedInfo.value[field])
    return changedNames.length
      ? Object.fromEntries(changedNames.map((field) => [field, form.value[field]]))
      : null
  }
  const backup = useUnsavedBackup<Partial<Info>>('story_info', storyId, changedFields)
  /** What the user has typed on an earlier visit and not saved. */
  const restoredFields = backup.read() ?? {}
  Object.assign(form.value, restoredFields)
  backup.start()
  watchEffect(() => void (hasUnsavedInfo.value = changedFields() !== null))
  const hasRestoredFields = ref(changedFields() !== null)

  /**
   * Discards the unsaved changes of an earlier visit: their fields show the values of the saved story again. Fields
   * that the user has changed during this visit are kept.
   */
  function discardRestoredFields() {
    const fields = (Object.keys(restoredFields) as (keyof Info)[]).filter(
      (name) => form.value[name] === restoredFields[name],
    )
    Object.assign(form.value, Object.fromEntries(fields.map((name) => [name, savedInfo.value[name]])))
    hasRestoredFields.value = false
  }

  async function saveStoryInfo() {
    if (saving.value) return
    saving.value = true
    const info = { ...form.value }
    const data = { novel_id: storyId, ...info, actual_word_count: wordCount.value }
    try {
      await sendStoryRequest('novel.php?action=update_short_story', { data }, '保存失败')
      updateShownStory(info)
      hasRestoredFields.value = false
      if (isWanted()) showStoryToast('保存成功')
    } catch (failure: any) {
      if (isWanted() && hasLoginToken()) showStoryToast(friendlyShortStoryError(failure.message), 'error')
    } finally {
      saving.value = false
    }
  }

  return { form, hasRestoredFields, discardRestoredFields, saving, saveStoryInfo }
}

export type StoryInfo = ReturnType<typeof useStoryInfo>
