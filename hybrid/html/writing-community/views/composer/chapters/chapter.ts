import type { Id } from '@/api/records/reply'

interface ChapterNameFields {
  chapter_num: number | string
  chapter_title?: string
}
export interface ChapterRow extends ChapterNameFields {
  id: Id
  /** The length of the text, in characters. */
  characters?: number
}
export interface Chapter extends ChapterNameFields {
  body: string
  /** The length of the text, in characters. */
  characters: number
}

export const chapterName = ({ chapter_num, chapter_title }: ChapterNameFields) =>
  [`第 ${chapter_num} 章`, ...(chapter_title ? [chapter_title] : [])].join(' · ')
