import { computed, ref, watch, watchEffect } from 'vue'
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
  const { storyId, story, wordCount, isInfoOpen, hasUnsavedInfo, ...workspace } = useStoryWorkspace()
  const { reloadDetails, updateShownStory, showStoryToast } = workspace
  const savedInfo = computed(() => infoOf(story.value ?? {}))
  const form = ref<Info>({ ...savedInfo.value })
  const saving = ref(false)
  const isWanted = useStillWanted()

  const fieldsThatDifferFrom = (info: Info): Partial<Info> =>
    Object.fromEntries(
      Object.entries(form.value).filter(([field, value]) => value !== info[field as keyof Info]),
    )
  function changedFields() {
    const changes = fieldsThatDifferFrom(savedInfo.value)
    return Object.keys(changes).length ? changes : null
  }
  // The service saves all fields together. So those that the user has not changed have to be up to date: they may have
  // changed on another device.
  watch(savedInfo, (saved, before) => void (form.value = { ...saved, ...fieldsThatDifferFrom(before) }), {
    flush: 'sync',
  })
  watch(isInfoOpen, (isOpen) => isOpen && reloadDetails().catch(() => {}))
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
      const typedInfo = form.value
      updateShownStory(info)
      // The user may have changed a field back during the save. It would count as unchanged, and get the saved value.
      form.value = typedInfo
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
