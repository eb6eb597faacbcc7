import type { CreationTabKey } from '@/api/records/creation-center'
import type { Novel } from '@/api/records/novel'
import { navigateTo, reLaunch, switchTab } from '@/platform/pages'
import { removeStorage, setStorage } from '@/platform/storage'

export const isShortStory = ({ is_short }: Novel) => Number(is_short) === 1
export const audienceName = ({ gender }: Novel) => (gender === 'female' ? '女频' : '男频')

export const categoryName = ({ template_category, template_subcategory }: Novel) =>
  [template_category, template_subcategory].filter(Boolean).join(' · ')

export const latestChapterName = ({ chapter_count, last_chapter_title }: Novel) =>
  last_chapter_title ? `第${chapter_count ?? 0}章 · ${last_chapter_title}` : ''

export function openWork(work: Novel) {
  const page = isShortStory(work) ? 'short-story' : 'novel-detail'
  return navigateTo(`/pages/${page}/${page}`, { id: work.id })
}

/** The creation centre opens with a new novel begun. */
export async function openCreationDrawer() {
  try {
    setStorage('openCreateDrawer', true)
    await switchTab('/pages/novels/novels')
  } catch {
    removeStorage('openCreateDrawer')
  }
}

let shownCreations: CreationTabKey | undefined
/** The creation centre opens anew with the list of what its author has just made. */
export function openCreationsTab(kind: CreationTabKey) {
  shownCreations = kind
  return reLaunch('/pages/novels/novels')
}
/** For the creation centre: what it opens with, once. */
export function consumeRequestedTab() {
  const taken = shownCreations
  shownCreations = undefined
  return taken
}

const chapterLength = { least: 2000, usual: 2500, most: 5000 }
/** The length that a chapter may be asked to have; the usual one for what is no number. */
export function chapterLengthFrom(value: string | number) {
  const { least, usual, most } = chapterLength
  const count = Number.parseInt(String(value), 10)
  return Number.isNaN(count) ? usual : Math.min(Math.max(count, least), most)
}
