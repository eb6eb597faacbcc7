import { Hono, type Context } from 'hono'
import { createStore } from '../store.ts'
import type { Store } from './call.ts'
import { jsonReply } from './json.ts'
import type { LoggedRequest } from './requests.ts'
import { noteLastId } from './rows.ts'
import { fill } from './sizes.ts'
import { sleep, streamReply, type StreamPiece } from './streams.ts'

/** How the next matching requests are answered. */
export interface Steered {
  /** As it stands in the address: `novel.php`, `quillmere.wgt`. */
  file: string
  action?: string
  times?: number
  /** Milliseconds before the answer; alone, the usual answer comes later. */
  delay?: number
  /** The answer waits for the next `release`. */
  held?: boolean
  /** The connection breaks and no answer comes. */
  drop?: boolean
  /** The request is carried out, and the connection breaks before the answer, unless `status` or `body` are one. */
  lose?: boolean
  /** A stream breaks off after so many events; alone, the usual one does. */
  cut?: number
  status?: number
  /** A record, a text as it stands (HTML, broken JSON), or the pieces of a stream. */
  body?: Record<string, unknown> | string | StreamPiece[]
}

interface ServiceState {
  store: Store
  steered: (Steered & { released?: Promise<void> })[]
  requests: LoggedRequest[]
  /** Let go what is held. */
  releases: (() => void)[]
}

export function createState(): ServiceState {
  // Some rows of the seed are made once: a change must not outlive a reset.
  const store = structuredClone(createStore())
  for (const table of Object.values(store)) if (typeof table === 'object') noteLastId(table)
  return { store, steered: [], requests: [], releases: [] }
}

export function takeSteered({ steered }: ServiceState, { file, action }: LoggedRequest) {
  const found = steered.find((next) => next.file === file && (next.action ?? action) === action)
  if (found && --found.times! <= 0) steered.splice(steered.indexOf(found), 1)
  return found
}

/** The steered answer, or null when the usual one is wanted. */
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
  // Without a socket, in a test that calls the service in-process, the call itself fails.
  if (!env?.outgoing) throw new TypeError('fetch failed')
  // Something that is no answer: after plain silence a browser sends the request again by itself.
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

  const release = () => state.releases.splice(0).forEach((letGo) => letGo())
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
    const { owner, key } = placeOf(state.store, context.req.query('path') ?? '')
    return context.json({ value: owner?.[key] ?? null })
  })

  routes.post('/set', async (context) => {
    const { path, value } = await context.req.json()
    const { owner, key } = placeOf(state.store, path)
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

function placeOf(store: Store, path: string): { owner?: Record<string, any>; key: string } {
  const keys = path.split('.')
  const key = keys.pop()!
  const owner = keys.reduce<any>((value, step) => value?.[step], store)
  return { owner: owner && typeof owner === 'object' ? owner : undefined, key }
}
