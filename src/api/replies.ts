import { parseReply } from '@/platform/reply-fields'
import type { ApiReply } from './records/reply'

/** For calls that are judged by their code alone. */
export const hasSuccessCode = (reply: ApiReply | undefined | null) => Number(reply?.code) === 200

/** Most calls say 200, some say success, a few write the number as text. */
export const isSuccess = (reply: ApiReply | undefined | null) =>
  hasSuccessCode(reply) || reply?.success === true

/** For replies that may come without any verdict: those that bring one, and it is no. */
export const isRefused = (reply: ApiReply | undefined | null) =>
  !isSuccess(reply) && ((reply?.code ?? null) !== null || reply?.success === false)

/** For replies whose code 0 is no verdict. */
export const withoutCodeZero = (reply: ApiReply): ApiReply =>
  Number(reply.code) === 0 ? { ...reply, code: undefined } : reply

/** The service sends ids as numbers or as text. */
export const isSameId = (one: unknown, other: unknown) => String(one) === String(other)
/** Of an id: 0 stands for none, also as text. */
export const isMissingId = (id: unknown) => !id || isSameId(id, 0)
export const includesId = (ids: readonly unknown[], id: unknown) => ids.some((other) => isSameId(other, id))

/** Of a flag, which may come as a number: a missing one says nothing. */
export const isExplicitlyFalse = (flag: unknown) => flag === false || flag === 0

/** A number, also as text; 0 for none. */
export const numberOrZero = (value: unknown) => Number(value) || 0

/** The same where 0 is a number as good as any; the usual one for none. */
export function numberOr(value: unknown, usual: number): number {
  const number = (value ?? '') === '' ? NaN : Number(value)
  return Number.isFinite(number) ? number : usual
}

/** The service's own words for what it refused. */
export const replyText = (reply: ApiReply | undefined | null, fallback: string) =>
  String(reply?.msg || reply?.message || fallback)

/** Why a call has failed, in the user's language; empty where there are only technical words. */
export function readableReason(failure: any): string {
  const text = failure?.msg || failure?.message
  return typeof text === 'string' && /^[^<{]*\p{Script=Han}/u.test(text) ? text : ''
}

/** A reply without a body leaves nothing but its status and what that is called, which says nothing to a reader. */
export const isHttpStatusText = (message: string) => /^http\s*\d+(:[\w\s-]*)?$/i.test(message)

/**
 * A list in whichever form it comes: also as JSON text, and as a record by number where the list has gaps. Without its
 * empty entries. Undefined for what is no list.
 */
export function parseList<T = any>(value: unknown): T[] | undefined {
  const list = parseReply(value)
  if (Array.isArray(list)) return list.filter(isThere)
  const places = Object.keys(list && typeof list === 'object' ? list : {})
  return places.length && places.every((place) => /^\d+$/.test(place))
    ? Object.values<any>(list).filter(isThere)
    : undefined
}
const isThere = (entry: unknown): boolean => entry !== null && entry !== undefined

export function listOrEmpty<T>(value: T[] | null | undefined): T[]
export function listOrEmpty<T = any>(value: unknown): T[]
export function listOrEmpty(value: unknown) {
  return parseList(value) ?? []
}

/** The rows of what a reply says: they may be all of it, or lie in it under one of these names or one of their own. */
export function findRows<T = any>(data: any, ownName = 'list'): T[] | undefined {
  const places = [data, data?.[ownName], data?.list, data?.items, data?.entries]
  const lists = places.map((place) => parseList<T>(place))
  return lists.find((rows) => rows?.length) ?? lists.find(Boolean)
}
export const rowsOrEmpty = <T = any>(data: unknown, ownName?: string): T[] => findRows<T>(data, ownName) ?? []

/** A record, also as JSON text; an empty one may come as an empty list. Undefined for what is none. */
export function parseRecord<T extends object>(value: T | null | undefined | false): ReplyFields<T> | undefined
export function parseRecord(value: unknown): Record<string, any> | undefined
export function parseRecord(value: unknown): Record<string, any> | undefined {
  const record = parseReply(value)
  if (Array.isArray(record)) return record.length ? undefined : {}
  return record && typeof record === 'object' ? record : undefined
}

/** The fields that a call names for its reply; any, where it names none. */
export type ReplyFields<T> = [0 extends 1 & T ? never : keyof T] extends [never]
  ? Record<string, any>
  : Partial<T>

export function recordOrEmpty<T extends object>(value: T | null | undefined | false): ReplyFields<T>
export function recordOrEmpty(value: unknown): Record<string, any>
export function recordOrEmpty(value: unknown): Record<string, any> {
  return parseRecord(value) ?? {}
}

/** For what exists or does not: an empty record, or an empty list in its place, is none. */
export function nonEmptyRecord<T extends object>(value: T | null | undefined): T | undefined {
  const record = parseRecord(value)
  return record && Object.keys(record).length ? (record as T) : undefined
}

/** What a reply says, which may stand beside its verdict. */
export function replyData<T>(reply: ApiReply<T> | null | undefined): ReplyFields<T>
export function replyData(reply: ApiReply | null | undefined): Record<string, any> {
  return recordOrEmpty(reply?.data ?? reply)
}

/** What a reply says, which may stand one or two levels down or beside its verdict. */
export function nestedReplyData<T>(reply: ApiReply<T>): ReplyFields<T>
export function nestedReplyData(reply: ApiReply): Record<string, any> {
  const outer = replyData(reply)
  return recordOrEmpty(outer.data ?? outer)
}
