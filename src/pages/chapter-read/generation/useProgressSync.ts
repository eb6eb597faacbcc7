import { computed } from 'vue'
import { api, convertToFriendlyMessage } from '@/api'
import { chapterSyncWords, incompleteText } from '@/api/failure-words'
import type { StreamEvent } from '@/api/streams/stream-events'
import { listIn } from '@/api/replies'
import { countWords } from '@/components/editor/useEditorText'
import { useStillWanted } from '@/composables/useStillWanted'
import { showModal, showToast } from '@/platform/dialogs'
import { tellFailedRun } from '@/shell/failed-run'
import type { Chapter } from '../useChapter'
import type { ChapterText } from '../useChapterText'

/** Lets the service read the chapter as it stands now; the text itself does not change. */
export function useProgressSync(
  { chapter }: Chapter,
  { editorText, activity, generating }: ChapterText,
  onFinished: (event: StreamEvent, words: number) => void,
) {
  const syncing = computed(() => activity.value === 'reading')
  const isWanted = useStillWanted()

  async function requestSync() {
    const words = countWords(editorText.value)
    if (!chapter.value || generating.value) return
    if (!words) return showToast('章节内容为空，无法同步进展')
    const { confirm } = await showModal({
      title: '提示',
      content: [
        `本次同步进展将消耗 ${words} 字数`,
        '同步过程中，AI将根据当前章节内容提取情报信息（角色、伏笔、剧情线等）',
        '⚠ 警告：同步进展仅针对对于修改后的文章或者续写文章同步进展，正常生成的章节正文不需要进行同步进展',
        '确认消耗字数并继续吗？',
      ].join('\n\n'),
      closesBeside: true,
    })
    if (confirm && isWanted()) await runProgressSync()
  }

  async function runProgressSync() {
    const content = editorText.value
    activity.value = 'reading'
    let found: StreamEvent | undefined
    let failure = ''
    try {
      await api.generateContentStream(
        {
          chapter_id: chapter.value!.id,
          timeline_ids: listIn(chapter.value!.timeline_ids),
          private_library: null,
          content,
          extract_mode: true,
        },
        undefined,
        (_text, _words, _characters, _foreshadows, _plotLines, event) => (found = event),
        (message) => (failure ||= message),
      )
    } catch (error: any) {
      failure ||= error?.message || '请稍后重试'
    } finally {
      activity.value = undefined
    }
    if (!isWanted()) return
    if (found) return onFinished(found, countWords(content))
    void tellFailedRun({
      message: failure || incompleteText,
      words: chapterSyncWords,
      isWanted,
      say: (message) => showToast(`同步失败：${convertToFriendlyMessage(message)}`),
    })
  }

  return { syncing, requestSync }
}
