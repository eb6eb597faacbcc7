import { Hono, type Context } from 'hono'
import { cors } from 'hono/cors'
import { passReviews } from './comics/reviews.ts'
import { agreementPage, agreementPaths } from './core/agreements.ts'
import { Refusal, type Call, type OpenCall } from './core/call.ts'
import { slowDownload } from './core/downloads.ts'
import { fileAt } from './core/files.ts'
import { jsonReply } from './core/json.ts'
import { prepareCharge } from './core/prices.ts'
import { readCall } from './core/requests.ts'
import { breakConnection, createState, steeredReply, steeringRoutes, takeSteered } from './core/steering.ts'
import { refusedStream } from './core/streams.ts'
import { isWebsitePath, websitePage } from './core/website.ts'
import { endpoints } from './endpoints.ts'
import { cashierRoutes } from './money/cashier.ts'
import { signingPages } from './signing/outside-pages.ts'

/** Returns true for paths that the service answers. The dev server leaves all other paths to the app. */
export const isServicePath = (path: string) =>
  /^\/(api|__service|uploads|downloads)\//.test(path) ||
  agreementPaths.includes(path.split('?')[0]) ||
  isWebsitePath(path)

/** Creates a service with its own data, so that tests do not disturb each other. */
export function createService() {
  const state = createState()
  const app = new Hono()
  // An unexpected error is thrown again. Otherwise Hono would turn it into a reply with status 500, which would look
  // like a reply of the service.
  app.onError((error) => {
    throw error
  })
  app.use(cors())
  app.route('/__service', steeringRoutes(state))
  app.route('/__service', cashierRoutes(state))
  app.route('/__service', signingPages)

  app.all('*', async (context) => {
    const { call, log } = await readCall(context, state.store)
    state.requests.push(log)
    const steered = takeSteered(state, log)
    const carryOut = () => handleRequest(context, { ...call, cutAfter: steered?.cut }, log.action)
    // If a test has set `lose`, the request takes effect, but the app does not get its reply.
    if (steered?.lose) await carryOut()
    const reply = steered && (await steeredReply(context, state.store, steered))
    return reply ?? (steered?.lose ? breakConnection(context) : carryOut())
  })
  return app
}

async function handleRequest(context: Context, call: OpenCall, action: string): Promise<Response> {
  const path = new URL(context.req.url).pathname
  const endpoint = /^\/api\/([\w-]+\.php)$/.exec(path)?.[1]
  if (endpoint) return handleApiCall(call, endpoint, action)
  if (agreementPaths.includes(path)) return context.html(agreementPage(path))
  if (isWebsitePath(context.req.url)) return context.html(websitePage(path))
  if (path.startsWith('/downloads/')) return slowDownload(call, 'application/octet-stream')
  return fileAt(call.store, path) ?? jsonReply({ code: 404, msg: '页面不存在' }, 404)
}

async function handleApiCall(call: OpenCall, file: string, action: string): Promise<Response> {
  const handler = endpoints[file]?.[action]
  if (!handler) return jsonReply({ code: 404, msg: `接口不存在：${file} ${action}` }, 404)
  if (!handler.needsNoLogin && !call.user) return jsonReply({ code: 401, msg: '请先登录' }, 401)
  passReviews(call.store)
  try {
    const charge = prepareCharge(call, file, action)
    const reply = await handler({ ...call, charge } as Call)
    if (reply instanceof Response) return reply
    charge?.()
    return jsonReply(reply)
  } catch (reason) {
    if (!(reason instanceof Refusal)) throw reason
    if (action.endsWith('_stream') || call.query.stream === '1') return refusedStream(call, reason)
    const { code, message: msg, data, status } = reason
    return jsonReply({ code, msg, data }, status)
  }
}
