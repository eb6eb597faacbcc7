import type { Id } from '@/api/records/reply'

interface Named {
  chapter_num: number | string
  chapter_title?: string
}
export interface ChapterRow extends Named {
  id: Id
  characters?: number
}
export interface Chapter extends Named {
  body: string
  characters: number
}

export const chapterName = ({ chapter_num, chapter_title }: Named) =>
  [`第 ${chapter_num} 章`, ...(chapter_title ? [chapter_title] : [])].join(' · ')
