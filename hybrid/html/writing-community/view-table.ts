import type { PageEntry } from '@/platform/pages'
import { paperColour } from '@/shell/writing-community'

const titles = {
  'records/records': '创作记录',
  'guide/guide': '写作指引',
  'calls/calls': '征稿机会',
  'manuscripts/manuscripts': '全民编辑',
  'help/help-square': '求助广场',
  'help/help-detail': '求助广场',
  'composer/composer': '发布',
  'discussion/discussion': '写作讨论',
}
export type ViewPath = keyof typeof titles

export const viewTable: PageEntry[] = Object.entries(titles).map(([path, title]) => ({
  path,
  title,
  background: path === 'manuscripts/manuscripts' ? paperColour : undefined,
}))

const files = import.meta.glob<{ default: object }>('./views/*/*.vue')
export const viewLoaders = Object.fromEntries(
  viewTable.map(({ path }) => [path, files[`./views/${path}.vue`]!]),
)
