import { ref, watch } from 'vue'
import { numberOrZero } from '@/api/replies'
import { isAppVisible } from '@/platform/pages'

/**
 * A time in any form that the service sends: seconds or milliseconds since 1970, as a number or as text, or a date
 * such as `2026-03-15 12:00:30`.
 */
export type TimeValue = number | string | Date | null | undefined

const minute = 60
const hour = 60 * minute
const day = 24 * hour
const week = 7 * day
const month = 30 * day

/** Returns the whole seconds since 1970, or 0 if the value is not a time. */
export function toEpochSeconds(value: TimeValue): number {
  if (value === null || value === undefined || value === '') return 0
  const number = value instanceof Date ? NaN : Number(value)
  if (Number.isFinite(number)) return number > 1e12 ? Math.floor(number / 1000) : number
  const time = new Date(value).getTime() || new Date(String(value).replaceAll('-', '/')).getTime()
  return Math.floor((time || 0) / 1000)
}

const currentMinute = () => Math.floor(Date.now() / 60_000)
/** The minute in which the user last returned to the app. */
const returnMinute = ref(currentMinute())
watch(isAppVisible, (isVisible) => isVisible && (returnMinute.value = currentMinute()), { flush: 'sync' })

/**
 * Returns the current time for a text on the screen. It reads `returnMinute`, so that Vue renders the text again when
 * the user returns to the app, perhaps on the next day. After a few seconds in another app, nothing is rendered again:
 * in a long list, that would take a while.
 */
export function timeOnScreen(): number {
  void returnMinute.value
  return Date.now()
}

const ageOf = (seconds: number) => Math.floor(timeOnScreen() / 1000) - seconds

/** Returns 刚刚, 3分钟前, 2小时前 or 5天前. Returns an empty text if the time is unknown or at least a week ago. */
function recentText(seconds: number): string {
  const age = ageOf(seconds)
  if (!seconds || age >= week) return ''
  if (age < minute) return '刚刚'
  if (age < hour) return `${Math.floor(age / minute)}分钟前`
  if (age < day) return `${Math.floor(age / hour)}小时前`
  return `${Math.floor(age / day)}天前`
}

/** Returns a text such as 3天前 or 2周前. Times more than 30 days ago become a date such as 2026-03-05. */
export function formatRelativeTime(value: TimeValue): string {
  const seconds = toEpochSeconds(value)
  const age = ageOf(seconds)
  const weeks = age >= week && age < month ? `${Math.floor(age / week)}周前` : ''
  return recentText(seconds) || weeks || formatDate(seconds)
}

/** Returns a text such as 3天前. Times more than a week ago become a date such as 2026-03-05. */
export function formatRelativeDate(value: TimeValue): string {
  const seconds = toEpochSeconds(value)
  return recentText(seconds) || formatDate(seconds)
}

/** Returns a text such as 3天前. Times more than a week ago become month and day, such as 3月5日. */
export function formatRelativeMonthDay(value: TimeValue): string {
  const seconds = toEpochSeconds(value)
  if (!seconds) return ''
  const date = new Date(seconds * 1000)
  return recentText(seconds) || `${date.getMonth() + 1}月${date.getDate()}日`
}

/** Returns a text such as 3天前. Times more than a week ago become a date such as 2026/3/5. */
export function formatRelativeSlashDate(value: TimeValue): string {
  const seconds = toEpochSeconds(value)
  if (!seconds) return ''
  return recentText(seconds) || new Date(seconds * 1000).toLocaleDateString('zh-CN')
}

export function formatDate(value: TimeValue, pattern = 'YYYY-MM-DD'): string {
  const seconds = toEpochSeconds(value)
  const date = value instanceof Date ? value : new Date(seconds ? seconds * 1000 : NaN)
  if (Number.isNaN(date.getTime())) return ''
  const twoDigits = (field: number) => String(field).padStart(2, '0')
  return pattern
    .replace('YYYY', String(date.getFullYear()).padStart(4, '0'))
    .replace('MM', twoDigits(date.getMonth() + 1))
    .replace('DD', twoDigits(date.getDate()))
    .replace('HH', twoDigits(date.getHours()))
    .replace('mm', twoDigits(date.getMinutes()))
    .replace('ss', twoDigits(date.getSeconds()))
}

/**
 * Returns a time such as 2026-03-05 08:07. Only for fields that contain seconds or milliseconds: a date text gives an
 * empty result.
 */
export const formatDateTimeShort = (value: TimeValue) =>
  Number(value) ? formatDate(Number(value), 'YYYY-MM-DD HH:mm') : ''

export function formatCountWan(value: unknown): string {
  const count = numberOrZero(value)
  return count >= 10_000 ? `${(count / 10_000).toFixed(1)}万` : String(count)
}

/** Shortens a number to a text such as 999, 1.0k or 1.2w. The w stands for 万 (ten thousand). */
export function formatCountShort(value: unknown): string {
  const count = Math.trunc(Number(value)) || 0
  if (count >= 10_000) return `${(count / 10_000).toFixed(1)}w`
  return count >= 1000 ? `${(count / 1000).toFixed(1)}k` : String(count)
}

/**
 * The characters for which HTML entities such as `&amp;` stand. They are cached, because decoding an entity with the
 * browser is too slow to repeat for every row of a list.
 */
const decodedEntities = new Map([['&nbsp;', ' ']])
function decodeEntity(entity: string) {
  if (!decodedEntities.has(entity)) {
    const reader = document.createElement('i')
    reader.innerHTML = entity
    decodedEntities.set(entity, reader.textContent!)
  }
  return decodedEntities.get(entity)!
}

/** Returns the text of an HTML fragment. Never insert the result as HTML: an escaped `&lt;b&gt;` has become `<b>`. */
export const htmlToText = (html: unknown) =>
  String(html ?? '')
    .replace(/<[^>]*>/g, '')
    .replace(/&#?\w+;/g, decodeEntity)

/**
 * Returns the beginning of a text, for texts that appear as if they were being typed. If the last character is only
 * half of an emoji, it is left out, since it would show as a broken character.
 */
export const textUpTo = (text: string, length: number) =>
  length < text.length ? text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '') : text

/** Returns the first `max` characters of a text. Unlike `slice`, this does not cut an emoji in half. */
export const firstCharacters = (text: string, max: number) =>
  Array.from(text.slice(0, max * 2))
    .slice(0, max)
    .join('')

/** Returns the beginning of an HTML fragment's text, on one line. */
export const plainTextExcerpt = (html: unknown, max = 80) =>
  firstCharacters(htmlToText(html).replace(/\s+/g, ' ').trim(), max)
