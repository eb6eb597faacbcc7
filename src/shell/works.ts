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

/** Opens the creation centre with the drawer in which the user begins a new novel or short story. */
export async function openCreationDrawer() {
  try {
    setStorage('openCreateDrawer', true)
    await switchTab('/pages/novels/novels')
  } catch {
    removeStorage('openCreateDrawer')
  }
}

let requestedTab: CreationTabKey | undefined
/** Closes all pages and opens the creation centre on the tab that lists the user's characters or worlds. */
export function openCreationsTab(kind: CreationTabKey) {
  requestedTab = kind
  return reLaunch('/pages/novels/novels')
}
/**
 * Returns the tab that `openCreationsTab` has requested and clears the request, so that the creation centre opens on
 * it only once.
 */
export function consumeRequestedTab() {
  const tab = requestedTab
  requestedTab = undefined
  return tab
}

const chapterLength = { min: 2000, usual: 2500, max: 5000 }
/**
 * Returns the chapter length that the user has typed, limited to the allowed range. If the input is not a number,
 * returns the usual length.
 */
export function chapterLengthFrom(value: string | number) {
  const { min, usual, max } = chapterLength
  const count = Number.parseInt(String(value), 10)
  return Number.isNaN(count) ? usual : Math.min(Math.max(count, min), max)
}
