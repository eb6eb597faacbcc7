import { reviewRefusalKeywords } from '@/api/failure-keywords'
import type { VersionedTextRules } from '@/components/reviews/versioned-text'
import type { ChapterState } from './useChapter'

export const chapterTextRules = ({ chapter }: ChapterState): VersionedTextRules => ({
  endpointFile: 'chapter_history_api.php',
  idFields: () => ({ chapter_id: chapter.value!.id }),
  actions: { list: 'get_generation_history_list', compare: 'ai_compare_versions' },
  // The service refuses a review (审稿) with the same keywords, whether the chapter is too long or credits are missing.
  // The app cannot tell which it was, so it never offers credits for sale here.
  purchaseKeywords: { 审稿: { ...reviewRefusalKeywords, credits: [] }, 智选: reviewRefusalKeywords },
  restoredMessage: '已恢复到编辑器，请保存',
  adoptLabel: '采用智选版本',
  unreadableEnding: '失败，请重试',
})
