import { reviewRefusalKeywords } from '@/api/failure-keywords'
import type { VersionedTextRules } from '@/components/reviews/versioned-text'
import type { ChapterState } from './useChapter'

export const chapterTextRules = ({ chapter }: ChapterState): VersionedTextRules => ({
  endpointFile: 'chapter_history_api.php',
  idFields: () => ({ chapter_id: chapter.value!.id }),
  actions: { list: 'get_generation_history_list', compare: 'ai_compare_versions' },
  // When a chapter is too long for a review (审稿), the refusal contains the same keywords as when credits are missing.
  // So a refused review never offers credits for sale.
  purchaseKeywords: { 审稿: { ...reviewRefusalKeywords, credits: [] }, 智选: reviewRefusalKeywords },
  restoredMessage: '已恢复到编辑器，请保存',
  adoptLabel: '采用智选版本',
  unreadableEnding: '失败，请重试',
})
