import { parseList, listOrEmpty, numberOrZero, recordOrEmpty } from '@/api/replies'

export interface Category {
  name: string
  /** 0 where the service does not say it. */
  count: number
}
export interface StoryCategory extends Category {
  children: Category[]
}

const read = (entry: any): Category =>
  typeof entry === 'object'
    ? { name: String(entry.name ?? ''), count: numberOrZero(entry.count) }
    : { name: String(entry), count: 0 }

/** By what stories are sorted: as a list, or as a record of lists by name. */
export function readCategories(value: unknown): StoryCategory[] {
  const list = parseList(value)
  if (list) return list.map((entry) => ({ ...read(entry), children: listOrEmpty(entry.children).map(read) }))
  return Object.entries(recordOrEmpty(value)).map(([name, children]) => ({
    name,
    count: 0,
    children: listOrEmpty(children).map(read),
  }))
}

export const allChoice = { key: '', label: '全部' }
export const toChoice = ({ name, count }: Category) => ({
  key: name,
  label: count ? `${name} ${count}` : name,
})

/** So many stand in a row, the others behind 更多. */
export const inRow = 3
