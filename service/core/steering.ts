import { Hono, type Context } from 'hono'
import { createStore } from '../store.ts'
import type { Store } from './call.ts'
import { jsonReply } from './json.ts'
import type { LoggedRequest } from './requests.ts'
import { noteLastId } from './rows.ts'
import { fill } from './sizes.ts'
import { sleep, streamReply, type StreamPiece } from './streams.ts'

/** Tells the service how to treat the next requests for `file` and `action`. Tests send it to `/__service/next`. */
export interface Steered {
  /** The last part of the URL's path, such as `novel.php` or `quillmere.wgt`. */
  file: string
  action?: string
  times?: number
  /** Milliseconds before the reply. If only this is set, the usual reply is sent late. */
  delay?: number
  /** The reply waits until a test calls `/__service/release`. */
  held?: boolean
  /** The connection breaks. The request has no effect and gets no reply. */
  drop?: boolean
  /**
   * The request takes effect, but its reply is lost. The app gets `status` and `body` instead, for example the error
   * page of a proxy. If neither is set, the connection breaks.
   */
  lose?: boolean
  /** The stream breaks off after this many events, or the download after this many parts. */
  cut?: number
  status?: number
  /** A record is sent as JSON, a string unchanged (for HTML or broken JSON), and a list as a stream. */
  body?: Record<string, unknown> | string | StreamPiece[]
}

interface ServiceState {
  store: Store
  steered: (Steered & { released?: Promise<void> })[]
  requests: LoggedRequest[]
  /** Each function sends one of the replies that a test holds back with `held`. */
  releases: (() => void)[]
}

export function createState(): ServiceState {
  // Some rows of the demo data are created only once, when their module is loaded. Without a copy, changes to them
  // would survive a reset.
  const store = structuredClone(createStore())
  for (const table of Object.values(store)) if (typeof table === 'object') noteLastId(table)
  return { store, steered: [], requests: [], releases: [] }
}

export function takeSteered({ steered }: ServiceState, { file, action }: LoggedRequest) {
  const match = steered.find((next) => next.file === file && (next.action ?? action) === action)
  if (match && --match.times! <= 0) steered.splice(steered.indexOf(match), 1)
  return match
}

/** Returns the reply that a test has set for this request, or null if the usual reply is to be sent. */
export async function steeredReply(
  context: Context,
  store: Store,
  next: ServiceState['steered'][number],
): Promise<Response | null> {
  await next.released
  if (next.delay) await sleep(next.delay)
  if (next.drop) return breakConnection(context)
  const { status = 200, body } = next
  if (Array.isArray(body)) {
    const stream = streamReply({ store, cutAfter: next.cut }, body)
    return new Response(stream.body, { status, headers: stream.headers })
  }
  if (body === undefined) return next.status ? new Response(null, { status }) : null
  if (typeof body !== 'string') return jsonReply(body, status)
  const type = body.startsWith('<') ? 'text/html' : 'application/json'
  return new Response(body, { status, headers: { 'Content-Type': `${type}; charset=utf-8` } })
}

export function breakConnection({ env }: Context) {
  // Some tests call the service directly, without a network. Then there is no socket to close, so this function
  // throws the error of a failed `fetch`.
  if (!env?.outgoing) throw new TypeError('fetch failed')
  // If a connection closes without any data, the browser sends the request again. An invalid reply prevents that.
  env.outgoing.socket.end('-')
  return new Response(null, { headers: { 'x-hono-already-sent': 'true' } })
}

export function steeringRoutes(state: ServiceState) {
  const routes = new Hono()

  routes.post('/next', async (context) => {
    const next = (await context.req.json()) as Steered
    if (!next.file?.includes('.'))
      return context.json({ error: 'file: as in the address, such as novel.php' }, 400)
    const released = next.held ? new Promise<void>((release) => state.releases.push(release)) : undefined
    state.steered.push({ ...next, times: next.times ?? 1, released })
    return context.json({ ok: true })
  })

  const release = () => state.releases.splice(0).forEach((sendReply) => sendReply())
  routes.post('/release', (context) => {
    release()
    return context.json({ ok: true })
  })

  routes.get('/requests', (context) => {
    const { file, action } = context.req.query()
    return context.json(
      state.requests.filter(
        (request) => (!file || request.file === file) && (!action || request.action === action),
      ),
    )
  })

  routes.get('/get', (context) => {
    const { owner, key } = resolvePath(state.store, context.req.query('path') ?? '')
    return context.json({ value: owner?.[key] ?? null })
  })

  routes.post('/set', async (context) => {
    const { path, value } = await context.req.json()
    const { owner, key } = resolvePath(state.store, path)
    if (!owner) return context.json({ error: `${path}: nothing there to change` }, 400)
    if (value === undefined) delete owner[key]
    else owner[key] = value
    return context.json({ ok: true })
  })

  routes.post('/fill', async (context) => {
    try {
      fill(state.store, await context.req.json())
    } catch (error) {
      return context.json({ error: String(error) }, 400)
    }
    return context.json({ ok: true })
  })

  routes.post('/reset', (context) => {
    release()
    Object.assign(state, createState())
    return context.json({ ok: true })
  })

  return routes
}

/** Finds the object and the key that a path such as `novels.1.title` leads to. */
function resolvePath(store: Store, path: string): { owner?: Record<string, any>; key: string } {
  const keys = path.split('.')
  const key = keys.pop()!
  const owner = keys.reduce<any>((value, step) => value?.[step], store)
  return { owner: owner && typeof owner === 'object' ? owner : undefined, key }
}
