import { numberOrZero } from '@/api/replies'

/** A moment as the service gives it: epoch seconds or milliseconds, as number or text, or a date text. */
export type TimeValue = number | string | Date | null | undefined

const minute = 60
const hour = 60 * minute
const day = 24 * hour
const week = 7 * day
const month = 30 * day

/** Whole epoch seconds; 0 for what cannot be read. */
export function toEpochSeconds(value: TimeValue): number {
  if (value === null || value === undefined || value === '') return 0
  const number = value instanceof Date ? NaN : Number(value)
  if (Number.isFinite(number)) return number > 1e12 ? Math.floor(number / 1000) : number
  const time = new Date(value).getTime() || new Date(String(value).replaceAll('-', '/')).getTime()
  return Math.floor((time || 0) / 1000)
}

/** 刚刚, 3分钟前, 2小时前, 5天前; empty for what is older, or cannot be read. */
function recentText(seconds: number): string {
  const age = Math.floor(Date.now() / 1000) - seconds
  if (!seconds || age >= week) return ''
  if (age < minute) return '刚刚'
  if (age < hour) return `${Math.floor(age / minute)}分钟前`
  if (age < day) return `${Math.floor(age / hour)}小时前`
  return `${Math.floor(age / day)}天前`
}

/** Up to four weeks in words, then the date. */
export function formatRelativeTime(value: TimeValue): string {
  const seconds = toEpochSeconds(value)
  const age = Math.floor(Date.now() / 1000) - seconds
  const weeks = age >= week && age < month ? `${Math.floor(age / week)}周前` : ''
  return recentText(seconds) || weeks || formatDate(seconds)
}

/** Up to a week in words, then the date. */
export function formatRelativeDate(value: TimeValue): string {
  const seconds = toEpochSeconds(value)
  return recentText(seconds) || formatDate(seconds)
}

/** Up to a week in words, then month and day. */
export function formatRelativeMonthDay(value: TimeValue): string {
  const seconds = toEpochSeconds(value)
  if (!seconds) return ''
  const date = new Date(seconds * 1000)
  return recentText(seconds) || `${date.getMonth() + 1}月${date.getDate()}日`
}

/** Up to a week in words, then the date as it is said in China. */
export function formatRelativeDay(value: TimeValue): string {
  const seconds = toEpochSeconds(value)
  if (!seconds) return ''
  return recentText(seconds) || new Date(seconds * 1000).toLocaleDateString('zh-CN')
}

export function formatDate(value: TimeValue, pattern = 'YYYY-MM-DD'): string {
  const seconds = toEpochSeconds(value)
  const date = value instanceof Date ? value : new Date(seconds ? seconds * 1000 : NaN)
  if (Number.isNaN(date.getTime())) return ''
  const two = (field: number) => String(field).padStart(2, '0')
  return pattern
    .replace('YYYY', String(date.getFullYear()).padStart(4, '0'))
    .replace('MM', two(date.getMonth() + 1))
    .replace('DD', two(date.getDate()))
    .replace('HH', two(date.getHours()))
    .replace('mm', two(date.getMinutes()))
    .replace('ss', two(date.getSeconds()))
}

/** For what only ever counts its time; a date text gives nothing. */
export const formatDateTimeShort = (value: TimeValue) =>
  Number(value) ? formatDate(Number(value), 'YYYY-MM-DD HH:mm') : ''

export function formatCountWan(value: unknown): string {
  const count = numberOrZero(value)
  return count >= 10_000 ? `${(count / 10_000).toFixed(1)}万` : String(count)
}

/** 999, 1.0k, 1.2w. */
export function formatCountShort(value: unknown): string {
  const count = Math.trunc(Number(value)) || 0
  if (count >= 10_000) return `${(count / 10_000).toFixed(1)}w`
  return count >= 1000 ? `${(count / 1000).toFixed(1)}k` : String(count)
}

/** By their names in HTML. The browser knows them all, but takes too long to be asked anew for every row. */
const signs = new Map([['&nbsp;', ' ']])
function signOf(name: string) {
  if (!signs.has(name)) {
    const reader = document.createElement('i')
    reader.innerHTML = name
    signs.set(name, reader.textContent!)
  }
  return signs.get(name)!
}

/** The result is text, even where it looks like a tag: `&lt;b&gt;` speaks of one. */
export const htmlToText = (html: unknown) =>
  String(html ?? '')
    .replace(/<[^>]*>/g, '')
    .replace(/&#?\w+;/g, signOf)

/** Of a text that is typed out. Half of a character that takes two places would show as a mark of its own. */
export const textUpTo = (text: string, length: number) =>
  length < text.length ? text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '') : text

/** By characters, so that none is cut in half. */
export const firstCharacters = (text: string, max: number) =>
  Array.from(text.slice(0, max * 2))
    .slice(0, max)
    .join('')

/** The text of an HTML fragment on one line. */
export const plainTextExcerpt = (html: unknown, max = 80) =>
  firstCharacters(htmlToText(html).replace(/\s+/g, ' ').trim(), max)
