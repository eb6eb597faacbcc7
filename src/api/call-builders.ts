import { queryText, type QueryValues } from '@/platform/address'
import { withAutoRetry } from './auto-retry'
import { API_BASE } from './origin'
import type { TrackedRequest } from './quote'
import type { ApiReply, Id } from './records/reply'
import type { RequestOptions } from './request-client'
import { serviceClient } from './service-client'

/**
 * A call is a line of data: `post('novel.php', 'delete')((id: Id) => ({ novel_id: id }))`. The last function turns
 * the arguments into what is sent; left out, the call takes none. Its type is that of the reply's `data`: without one
 * there is only a verdict to read.
 */
interface CallOptions extends RequestOptions {
  /** Repeats network failures twice, 2 s apart. */
  retry?: boolean
}

type Call<A extends unknown[], T> = (...values: A) => Promise<ApiReply<T>>

export const retry = { retry: true }
export const quiet = { showLoading: false }
export const multipart = { headers: { 'Content-Type': 'multipart/form-data' } }
export const formEncoded = { headers: { 'Content-Type': 'application/x-www-form-urlencoded' } }
export const seconds = (count: number) => ({ timeout: count * 1000 })

/** The call takes one record and sends it as it is. */
export const record = (values: object) => values
/** The same with its fields. It is `record` itself, by which `get` knows what goes into the query. */
export const values = <Sent extends object>() => record as (values: Sent) => object

export const by = (key: string) => (id: Id) => ({ [key]: id })
export const pagesBy =
  (key: string, size: number) =>
  (id: Id, page = 1, page_size = size) => ({ [key]: id, page, page_size })

export function address(file: string, action?: string, query: QueryValues = {}) {
  const text = queryText({ action: action || null, ...query })
  return `${API_BASE}/${file}${text && `?${text}`}`
}

const run = <T>(options: CallOptions, send: () => Promise<T>) =>
  options.retry ? withAutoRetry(send, { maxRetries: 2, retryDelay: 2000 }) : send()

export const get =
  <T = unknown>(file: string, action?: string, options: CallOptions = {}) =>
  <A extends unknown[] = []>(query?: (...values: A) => object): Call<A, T> =>
  (...values) =>
    (query as unknown) === record
      ? serviceClient.get(address(file, action), { ...options, params: values[0] as Record<string, unknown> })
      : serviceClient.get(address(file, action, query?.(...values) as QueryValues), options)

export const post =
  <T = unknown>(file: string, action?: string, options: CallOptions = {}) =>
  <A extends unknown[] = []>(body?: (...values: A) => object): Call<A, T> =>
  (...values) =>
    run(options, () => serviceClient.post(address(file, action), body?.(...values), options))

/**
 * A call with a price that the user confirms first: it is told who wants the result, since nobody pays for any other.
 * Nor does anybody stop waiting for what is paid: it takes no time-out of its own.
 */
export const paid =
  <T = unknown, Sent extends object = object>(
    file: string,
    action?: string,
    options: Omit<CallOptions, 'timeout'> = {},
  ) =>
  (values: Sent, paidRequest: TrackedRequest): Promise<ApiReply<T>> =>
    serviceClient.post(address(file, action), values, { ...options, isWanted: paidRequest })

export const del =
  <T = unknown>(file: string, action: string) =>
  <A extends unknown[]>(query: (...values: A) => QueryValues): Call<A, T> =>
  (...values) =>
    serviceClient.delete(address(file, action, query(...values)))

/** World stories are read from forms; their pages show progress of their own. */
const worldForm = { ...quiet, ...formEncoded }
export const postWorldForm = <T = unknown, Sent extends object = object>(
  action: string,
  options: CallOptions = {},
): Call<[Sent], T> => post<T>('worldview.php', action, { ...worldForm, ...options })(values<Sent>())
export const paidWorldForm = <T = unknown, Sent extends object = object>(action: string) =>
  paid<T, Sent>('worldview.php', action, worldForm)

/** Ornaments of a feed, which is not kept waiting for them. A refresh names its seed, so that all parts fit together. */
export const seeded =
  <T = unknown>(file: string, action: string) =>
  (seed?: string): Promise<ApiReply<T>> =>
    serviceClient.get(address(file, action), {
      ...(seed && { params: { refresh_seed: seed } }),
      ...seconds(12),
    })
