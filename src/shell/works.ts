import type { Novel } from '@/api/records/novel'
import { navigateTo } from '@/platform/pages'

export const isShortStory = ({ is_short }: Novel) => Number(is_short) === 1
export const audienceName = ({ gender }: Novel) => (gender === 'female' ? '女频' : '男频')

export const categoryName = ({ template_category, template_subcategory }: Novel) =>
  [template_category, template_subcategory].filter(Boolean).join(' · ')

export const latestChapterName = ({ chapter_count = 0, last_chapter_title }: Novel) =>
  last_chapter_title ? `第${chapter_count}章 · ${last_chapter_title}` : ''

export function openWork(work: Novel) {
  const page = isShortStory(work) ? 'short-story' : 'novel-detail'
  return navigateTo(`/pages/${page}/${page}`, { id: work.id })
}
