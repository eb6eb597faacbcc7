import type { StoryChapter } from '@/api/records/world-story'

/** Returns the text and the CSS class of the badge that says whether readers can see the chapter. */
export function chapterStatusBadge({ audit_status, status, is_locked }: StoryChapter) {
  if (audit_status === 'approved' || status === 'published')
    return { text: '已发布', chipClass: 'chip--done' }
  if (audit_status === 'pending' || Number(is_locked) === 1) return { text: '审核中', chipClass: '' }
  if (audit_status === 'rejected') return { text: '已驳回', chipClass: 'chip--refused' }
  return { text: '私密', chipClass: 'chip--private' }
}

export function lengthText({ actual_word_count, target_word_count }: StoryChapter) {
  if (Number(actual_word_count) > 0) return `${actual_word_count} 字`
  return Number(target_word_count) > 0 ? `目标 ${target_word_count} 字` : ''
}
