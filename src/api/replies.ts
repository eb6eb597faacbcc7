import { parseServiceJson } from '@/platform/reply-fields'
import type { ApiReply } from './records/reply'

/** Whether the code is 200. Unlike `isSuccess`, this ignores the field `success`. */
export const hasSuccessCode = (reply: ApiReply | undefined | null) => Number(reply?.code) === 200

/**
 * Whether the service confirms success. Most calls send the code 200, some as text, and others send `success: true`.
 */
export const isSuccess = (reply: ApiReply | undefined | null) =>
  hasSuccessCode(reply) || reply?.success === true

/**
 * Whether the service clearly refuses a request. Some replies contain only data, without `code` or `success`. They
 * are not refusals.
 *
 * Check `isReplyLost` first: if the reply was lost, the error may have a code too, and would look like a refusal.
 */
export const isRefused = (reply: ApiReply | undefined | null) =>
  !isSuccess(reply) && ((reply?.code ?? null) !== null || reply?.success === false)

/**
 * Removes the code 0, because `isRefused` would count it as a refusal. Only for calls that can send 0 after a
 * success.
 */
export const withoutCodeZero = (reply: ApiReply): ApiReply =>
  Number(reply.code) === 0 ? { ...reply, code: undefined } : reply

/** Compares ids as text, since the service sends the same id as a number or as text. */
export const isSameId = (one: unknown, other: unknown) => String(one) === String(other)
/** Whether an id is missing. The service may also send 0 or "0" for a missing id. */
export const isMissingId = (id: unknown) => !id || isSameId(id, 0)
export const includesId = (ids: readonly unknown[], id: unknown) => ids.some((other) => isSameId(other, id))

/** Whether the service has set a flag to false. A missing flag does not count. */
export const isExplicitlyFalse = (flag: unknown) => flag === false || flag === 0

/** Reads a number that may come as text. Returns 0 if there is none. */
export const numberOrZero = (value: unknown) => Number(value) || 0

/** Reads a number that may come as text. Returns `fallback` if there is none; 0 is a valid number. */
export function numberOr(value: unknown, fallback: number): number {
  const number = (value ?? '') === '' ? NaN : Number(value)
  return Number.isFinite(number) ? number : fallback
}

export const replyText = (reply: ApiReply | undefined | null, fallback: string) =>
  String(reply?.msg || reply?.message || fallback)

/**
 * Returns the message of a failed request if it can be shown to users, otherwise an empty string. Messages that are
 * not in Chinese are technical, and not meant for users.
 */
export function readableReason(failure: any): string {
  const text = failure?.msg || failure?.message
  return typeof text === 'string' && /^[^<{]*\p{Script=Han}/u.test(text) ? text : ''
}

/**
 * Whether an error message is only an HTTP status, such as "HTTP 500: Internal Server Error", which tells users
 * nothing.
 */
export const isHttpStatusText = (message: string) => /^http\s*\d+(:[\w\s-]*)?$/i.test(message)

/**
 * Reads a list in every form in which the service sends it: as a list, as JSON text, or as a record with the keys
 * "0", "2", "3" if the list has gaps. Empty entries are removed. Returns undefined if the value is not a list.
 */
export function parseList<T = any>(value: unknown): T[] | undefined {
  const list = parseServiceJson(value)
  if (Array.isArray(list)) return list.filter(isPresent)
  const keys = Object.keys(list && typeof list === 'object' ? list : {})
  return keys.length && keys.every((key) => /^\d+$/.test(key))
    ? Object.values<any>(list).filter(isPresent)
    : undefined
}
const isPresent = (entry: unknown): boolean => entry !== null && entry !== undefined

export function listOrEmpty<T>(value: T[] | null | undefined): T[]
export function listOrEmpty<T = any>(value: unknown): T[]
export function listOrEmpty(value: unknown) {
  return parseList(value) ?? []
}

/**
 * Finds the rows of a list in the data of a reply. The data may be the list itself, or contain it in the field
 * `listField`, `list`, `items` or `entries`. If there are several lists, the first one with rows is returned.
 */
export function findRows<T = any>(data: any, listField = 'list'): T[] | undefined {
  const candidates = [data, data?.[listField], data?.list, data?.items, data?.entries]
  const lists = candidates.map((candidate) => parseList<T>(candidate))
  return lists.find((rows) => rows?.length) ?? lists.find(Boolean)
}
export const rowsOrEmpty = <T = any>(data: unknown, listField?: string): T[] =>
  findRows<T>(data, listField) ?? []

/**
 * Reads a record that may come as JSON text. The service may send an empty list for an empty record. Returns
 * undefined if the value is not a record.
 */
export function parseRecord<T extends object>(value: T | null | undefined | false): ReplyFields<T> | undefined
export function parseRecord(value: unknown): Record<string, any> | undefined
export function parseRecord(value: unknown): Record<string, any> | undefined {
  const record = parseServiceJson(value)
  if (Array.isArray(record)) return record.length ? undefined : {}
  return record && typeof record === 'object' ? record : undefined
}

/**
 * The fields in the data of a reply, all optional. If the call declares no type for its data, any field is allowed.
 */
export type ReplyFields<T> = [0 extends 1 & T ? never : keyof T] extends [never]
  ? Record<string, any>
  : Partial<T>

export function recordOrEmpty<T extends object>(value: T | null | undefined | false): ReplyFields<T>
export function recordOrEmpty(value: unknown): Record<string, any>
export function recordOrEmpty(value: unknown): Record<string, any> {
  return parseRecord(value) ?? {}
}

/** Returns undefined for an empty record or list, which the service sends for something that does not exist. */
export function nonEmptyRecord<T extends object>(value: T | null | undefined): T | undefined {
  const record = parseRecord(value)
  return record && Object.keys(record).length ? (record as T) : undefined
}

/** Returns the data of a reply. Most calls send it in `data`, others next to `code`. */
export function replyData<T>(reply: ApiReply<T> | null | undefined): ReplyFields<T>
export function replyData(reply: ApiReply | null | undefined): Record<string, any> {
  return recordOrEmpty(reply?.data ?? reply)
}

/** Returns the data of a reply. For calls that send it either in `data` or one level deeper, in `data.data`. */
export function nestedReplyData<T>(reply: ApiReply<T>): ReplyFields<T>
export function nestedReplyData(reply: ApiReply): Record<string, any> {
  const outer = replyData(reply)
  return recordOrEmpty(outer.data ?? outer)
}
