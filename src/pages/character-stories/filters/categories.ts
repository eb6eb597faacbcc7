import { parseList, listOrEmpty, numberOrZero, recordOrEmpty } from '@/api/replies'

export interface Category {
  name: string
  /** The number of stories. 0 if the service does not send it. */
  count: number
}
export interface StoryCategory extends Category {
  children: Category[]
}

const readCategory = (entry: any): Category =>
  typeof entry === 'object'
    ? { name: String(entry.name ?? ''), count: numberOrZero(entry.count) }
    : { name: String(entry), count: 0 }

/**
 * Reads the categories of a reply. The service sends a list, or a record with the names of the categories as its
 * keys.
 */
export function readCategories(value: unknown): StoryCategory[] {
  const list = parseList(value)
  if (list)
    return list.map((entry) => ({
      ...readCategory(entry),
      children: listOrEmpty(entry.children).map(readCategory),
    }))
  return Object.entries(recordOrEmpty(value)).map(([name, children]) => ({
    name,
    count: 0,
    children: listOrEmpty(children).map(readCategory),
  }))
}

export const allChoice = { key: '', label: '全部' }
export const toChoice = ({ name, count }: Category) => ({
  key: name,
  label: count ? `${name} ${count}` : name,
})

/** How many categories the row shows. The others are in the sheet behind 更多. */
export const maxInRow = 3
