import type { SignModule } from '@/api/records/signing'
import { parseList, listOrEmpty } from '@/api/replies'

export const sectionKeys = ['benefits', 'compare', 'advantages', 'steps', 'faq'] as const

/** An item in one of the sections that inform about contracts. Each section uses only some of the fields. */
export interface SectionItem {
  icon?: unknown
  title?: string
  desc?: string
  tag?: string
  /** The text for authors without a contract, in the table that compares authors with and without one. */
  free?: string
  /** The text for authors with a contract, in the table that compares authors with and without one. */
  signed?: string
  highlight?: unknown
  step?: string | number
  q?: string
  a?: string
}

/**
 * Returns the sections in the order of `sectionKeys`, whatever order the service sends. If two have the same key, the
 * first one is used.
 */
export const sectionsIn = (modules: SignModule[]) =>
  sectionKeys.flatMap((key) => {
    const found = modules.find(({ module_key }) => module_key === key)
    return found ? [{ key, title: found.title, subtitle: found.subtitle, module: found }] : []
  })

export const itemsOf = ({ items }: SignModule) => listOrEmpty<SectionItem>(items)

export function columnsOf({ extra }: SignModule): string[] {
  const columns = parseList<string>(extra?.columns) ?? []
  return columns.length >= 3 ? columns.slice(0, 3) : ['权益项', '未签约', '已签约']
}

const icons: Record<string, string> = {
  wallet: 'fa-wallet',
  trend: 'fa-arrow-trend-up',
  shield: 'fa-shield-halved',
  pen: 'fa-pen',
  gift: 'fa-gift',
  clock: 'fa-clock',
  star: 'fa-star',
  doc: 'fa-file-lines',
}
export const iconOf = ({ icon }: SectionItem) =>
  typeof icon === 'string' && Object.hasOwn(icons, icon) ? icons[icon] : 'fa-star'
