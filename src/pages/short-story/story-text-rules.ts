import { reviewRefusalKeywords } from '@/api/failure-keywords'
import type { VersionedTextRules } from '@/components/reviews/versioned-text'

export const storyTextRules = (storyId: string): VersionedTextRules => ({
  endpointFile: 'short_story_history_api.php',
  idFields: () => ({ novel_id: storyId }),
  actions: { list: 'get_generation_history', compare: 'ai_compare' },
  purchaseKeywords: { 审稿: reviewRefusalKeywords, 智选: reviewRefusalKeywords },
  restoredTextKey: `story:${storyId}`,
  restoredMessage: '恢复成功',
  comparisonIntro: '让AI为您甄选最佳版本！从文字流畅度、描写生动性、用词准确性等多维度智能评分。',
  adoptLabel: '使用选中版本',
  unreadableEnding: '失败',
})
