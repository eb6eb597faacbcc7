import { queryText, type QueryValues } from '@/platform/address'
import { withAutoRetry } from './auto-retry'
import { API_BASE } from './origin'
import type { RequestTracker } from './quote'
import type { ApiReply, Id } from './records/reply'
import type { RequestOptions } from './request-client'
import { serviceClient } from './service-client'

interface CallOptions extends RequestOptions {
  /** Retries a POST twice after network failures, 2 s apart. */
  retry?: boolean
}

type Call<A extends unknown[], T> = (...args: A) => Promise<ApiReply<T>>

export const retry = { retry: true }
export const noLoadingIndicator = { showLoading: false }
export const multipart = { headers: { 'Content-Type': 'multipart/form-data' } }
export const formEncoded = { headers: { 'Content-Type': 'application/x-www-form-urlencoded' } }
export const timeoutSeconds = (count: number) => ({ timeout: count * 1000 })

/** For calls that take one record and send it unchanged, such as `post('novel.php', 'generate_outline')(anyFields)`. */
export const anyFields = (fields: object) => fields
/**
 * For calls that take one record of the type `Sent` and send it unchanged. This returns `anyFields` and not a new
 * function, because `get` recognises such calls by comparing with `anyFields`.
 */
export const fieldsOf = <Sent extends object>() => anyFields as (values: Sent) => object

export const idAs = (key: string) => (id: Id) => ({ [key]: id })
export const idAndPageAs =
  (key: string, size: number) =>
  (id: Id, page = 1, page_size = size) => ({ [key]: id, page, page_size })

export function address(file: string, action?: string, query: QueryValues = {}) {
  const text = queryText({ action: action || null, ...query })
  return `${API_BASE}/${file}${text && `?${text}`}`
}

const retryIfRequested = <T>(options: CallOptions, send: () => Promise<T>) =>
  options.retry ? withAutoRetry(send, { maxRetries: 2, retryDelay: 2000 }) : send()

/**
 * Builds a GET call, such as `get<Novel>('novel.php', 'detail')((id: Id) => ({ id }))`. `Novel` is the type of `data`
 * in the reply. The function at the end turns the arguments of the call into the query; leave it out if there are
 * none.
 *
 * `post` and `del` work the same way.
 */
export const get =
  <T = unknown>(file: string, action?: string, options: CallOptions = {}) =>
  <A extends unknown[] = []>(query?: (...values: A) => object): Call<A, T> =>
  (...values) =>
    (query as unknown) === anyFields
      ? serviceClient.get(address(file, action), { ...options, params: values[0] as Record<string, unknown> })
      : serviceClient.get(address(file, action, query?.(...values) as QueryValues), options)

export const post =
  <T = unknown>(file: string, action?: string, options: CallOptions = {}) =>
  <A extends unknown[] = []>(body?: (...values: A) => object): Call<A, T> =>
  (...values) =>
    retryIfRequested(options, () => serviceClient.post(address(file, action), body?.(...values), options))

/**
 * Builds a POST call that costs credits. If the service quotes a price for it, the user confirms the price first, and
 * nothing is sent if the user has left the page.
 *
 * There is no `timeout` option: the user is charged even if the app stops waiting for the result.
 */
export const paid =
  <T = unknown, Sent extends object = object>(
    file: string,
    action?: string,
    options: Omit<CallOptions, 'timeout'> = {},
  ) =>
  (values: Sent, paidRequest: RequestTracker): Promise<ApiReply<T>> =>
    serviceClient.post(address(file, action), values, { ...options, isWanted: paidRequest })

export const del =
  <T = unknown>(file: string, action: string) =>
  <A extends unknown[]>(query: (...values: A) => QueryValues): Call<A, T> =>
  (...values) =>
    serviceClient.delete(address(file, action, query(...values)))

/**
 * The calls for stories in a world send a form instead of JSON. Their pages show the progress themselves, so there is
 * no loading indicator.
 */
const worldForm = { ...noLoadingIndicator, ...formEncoded }
export const postWorldForm = <T = unknown, Sent extends object = object>(
  action: string,
  options: CallOptions = {},
): Call<[Sent], T> => post<T>('worldview.php', action, { ...worldForm, ...options })(fieldsOf<Sent>())
export const paidWorldForm = <T = unknown, Sent extends object = object>(action: string) =>
  paid<T, Sent>('worldview.php', action, worldForm)

/**
 * Builds a call for an optional part of a feed, such as its banners. The short timeout keeps the feed from waiting
 * for it. `seed` stands for one refresh of the feed: all calls of this refresh send the same `seed`.
 */
export const getFeedPart =
  <T = unknown>(file: string, action: string) =>
  (seed?: string): Promise<ApiReply<T>> =>
    serviceClient.get(address(file, action), {
      ...(seed && { params: { refresh_seed: seed } }),
      ...timeoutSeconds(12),
    })
