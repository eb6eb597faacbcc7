import { expect, test as base, type FrameLocator, type Locator, type Page } from '@playwright/test'
import { preview } from 'vite'
import { speedUpAnimations, keepNotices } from './animations'

export interface NextReply {
  file: string
  action?: string
  status?: number
  body?: unknown
  delay?: number
  held?: boolean
  drop?: boolean
  lose?: boolean
  cut?: number
  times?: number
}

/** The service carries out the request, but a gateway replies that it took too long. */
export const timeoutAfterSuccess = { lose: true, status: 504, body: 'upstream request timeout' }
/** The service carries out the request, but then replies with an error, because something else has failed. */
export const errorAfterSuccess = { lose: true, status: 500, body: { code: 500, msg: '服务器繁忙' } }

/** Controls the data and the replies of the local service. `service/README.md` explains the calls. */
export class Service {
  constructor(readonly origin: string) {}

  private post = async (path: string, body: unknown = {}) => {
    const reply = await fetch(`${this.origin}/__service/${path}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    })
    if (!reply.ok) throw new Error(`${path}: ${reply.status} ${await reply.text()}`)
    return reply.json()
  }

  setNextReply = (reply: NextReply) => this.post('next', reply)
  set = (path: string, value: unknown) => this.post('set', { path, value })
  fill = (what: object) => this.post('fill', what)
  /**
   * Sends all replies that a test has held back with `held: true`. If the request for such a reply has not arrived
   * yet, the reply is sent as soon as it arrives.
   */
  release = () => this.post('release')
  reset = () => this.post('reset')
  /** Pays an order, as Alipay would do. */
  pay = (order: string) => this.post('pay', { order })

  async get(path: string): Promise<any> {
    const reply = await fetch(`${this.origin}/__service/get?${new URLSearchParams({ path })}`)
    return (await reply.json()).value
  }

  async requests(
    file: string,
    action = '',
  ): Promise<{ method: string; headers: Record<string, string>; body: any; url: string }[]> {
    const reply = await fetch(`${this.origin}/__service/requests?${new URLSearchParams({ file, action })}`)
    return reply.json()
  }
}

export const button = (within: Page | Locator | FrameLocator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true })

/** Taps buttons one after the other. If several buttons have the same name, the one on top is tapped. */
export async function tap(page: Page, ...names: string[]) {
  for (const name of names) await button(page, name).last().tap()
}

export type User = '13800000000' | '13900000000'

/** Logs in without the login page, for tests of other features. Call it before the first `goto`. */
export async function signIn(page: Page, service: Service, username: User = '13800000000') {
  const reply = await fetch(`${service.origin}/api/index.php?action=login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ username, password: 'quillmere' }),
  })
  const body = await reply.json()
  const { token, user } = body.token ? body : body.data
  await page.addInitScript(
    ([token, user]) => {
      if (sessionStorage.getItem('signed-in')) return
      sessionStorage.setItem('signed-in', 'yes')
      localStorage.setItem('token', JSON.stringify(token))
      localStorage.setItem('user', JSON.stringify(user))
    },
    [token, user],
  )
}

/** Ends the login of an open page. The page learns this from the reply to its next request. */
export async function expireLogin(page: Page, service: Service) {
  const token = await page.evaluate(() => JSON.parse(localStorage.token))
  await service.set(`endedTokens.${token}`, true)
}

/**
 * Each worker serves the built app with a local service of its own, and each test starts with the example data. New
 * visitors are offered youth mode. Tests skip this offer unless they set `offersYouthMode`.
 */
export const test = base.extend<{ service: Service; offersYouthMode: boolean }, { origin: string }>({
  offersYouthMode: [false, { option: true }],
  origin: [
    async ({}, use) => {
      const server = await preview({
        preview: { port: 0, host: '127.0.0.1', strictPort: false },
        logLevel: 'warn',
      })
      const address = server.httpServer.address()
      await use(`http://127.0.0.1:${typeof address === 'object' ? address?.port : address}`)
      await server.close()
    },
    { scope: 'worker' },
  ],
  baseURL: ({ origin }, use) => use(origin),
  context: async ({ context }, use) => {
    await speedUpAnimations(context)
    await keepNotices(context)
    await use(context)
  },
  page: async ({ page, offersYouthMode }, use) => {
    if (!offersYouthMode)
      await page.addInitScript(() => {
        localStorage.minor_mode_v1 ??= JSON.stringify({ promptHideUntil: Number.MAX_SAFE_INTEGER })
      })
    await use(page)
  },
  service: [
    async ({ origin, offersYouthMode }, use) => {
      const service = new Service(origin)
      await service.reset()
      await service.set('youthPrompt', offersYouthMode)
      await service.set('stream.pause', 1)
      await use(service)
    },
    { auto: true },
  ],
})

export { expect }

const matchers = expect.extend({
  numeric: (sent, number) => ({
    pass: String(sent) === String(number),
    message: () => `${sent}, not ${number}`,
  }),
})
/**
 * Use this for a number in an expected request if the app may also send it as text: `numeric(4)` matches 4 and '4'.
 */
export const numeric = (number: number): any => (matchers as any).numeric(number)
