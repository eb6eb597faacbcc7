import { judgementKeywords } from '@/api/failure-keywords'
import type { VersionedText } from '@/components/reviews/versioned-text'
import type { Chapter } from './useChapter'

export const versionedChapter = ({ chapter }: Chapter): VersionedText => ({
  file: 'chapter_history_api.php',
  idFields: () => ({ chapter_id: chapter.value!.id }),
  actions: { list: 'get_generation_history_list', compare: 'ai_compare_versions' },
  // No credits are offered after a refused review, because the service refuses chapters that are too long with the
  // same words.
  purchaseKeywords: { 审稿: { ...judgementKeywords, credits: [] }, 智选: judgementKeywords },
  restoredMessage: '已恢复到编辑器，请保存',
  adoptText: '采用智选版本',
  unreadableMessage: '失败，请重试',
})
