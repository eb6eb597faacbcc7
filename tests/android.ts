import { exec } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { Agent, request, type IncomingMessage } from 'node:http'
import { dirname, extname, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { pathToFileURL } from 'node:url'
import { promisify } from 'node:util'
import type { Page } from '@playwright/test'
import { zipSync } from 'fflate'
import { test as base } from './scene'

const app = 'https://localhost'
const service = 'https://service.example'
const kept = '/_capacitor_file_'
const bridge = readFileSync(
  join(import.meta.dirname, '../node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'),
  'utf8',
)

interface Place {
  directory: string
  path: string
}
interface Outgoing {
  url: string
  method?: string
  headers?: Record<string, string>
  data?: string
}

/** What Android and the plugins do around the app, as far as scenes need it. */
class Phone {
  isLeft = false
  /** There is room for a download, and none for what it holds. */
  isFull = false
  /** What stood there when the splash screen went. */
  firstSight = ''
  /** What the next download brings. */
  download = Buffer.alloc(0)
  private readonly connections = new Agent({ keepAlive: true })

  constructor(
    private readonly page: Page,
    private readonly origin: string,
    private readonly disk: string,
    /** The folder of the running resources. */
    private resources: string,
  ) {}

  /** A request whose connection has served before goes out again by itself when that breaks. */
  private send = (outgoing: Outgoing): Promise<IncomingMessage> =>
    new Promise((resolve, reject) => {
      const { url, method, headers, data } = outgoing
      const options = { method, headers, agent: this.connections }
      const sent = request(url.replace(service, this.origin), options, resolve)
      sent.on('error', (error) => (sent.reusedSocket ? resolve(this.send(outgoing)) : reject(error)))
      sent.end(data)
    })

  /** The running resources, as an update brings them. */
  packResources() {
    const names = readdirSync(this.resources, { recursive: true, encoding: 'utf8' }).filter(extname)
    const files = names.map((name) => [name, readFileSync(join(this.resources, name))])
    return Buffer.from(zipSync(Object.fromEntries(files)))
  }

  private at = ({ directory, path }: Place) => join(this.disk, directory, path)

  private write(place: Place, data: Buffer) {
    mkdirSync(dirname(this.at(place)), { recursive: true })
    writeFileSync(this.at(place), data)
  }

  private readonly plugins: Record<string, Record<string, (options: any) => unknown>> = {
    App: { minimizeApp: () => void (this.isLeft = true) },
    CapacitorHttp: {
      request: async (options) => {
        const reply = await this.send(options)
        const data = (await text(reply)).replaceAll(this.origin, service)
        return { status: reply.statusCode, headers: reply.headers, data }
      },
    },
    Filesystem: {
      downloadFile: (place) => this.write(place, this.download),
      writeFile: ({ data, ...place }) => {
        if (this.isFull) throw new Error('write failed: ENOSPC (No space left on device)')
        this.write(place, Buffer.from(data, 'base64'))
      },
      readdir: (place) => ({ files: readdirSync(this.at(place)).map((name) => ({ name })) }),
      rmdir: (place) => rmSync(this.at(place), { recursive: true }),
      deleteFile: (place) => rmSync(this.at(place)),
      getUri: (place) => {
        const { href } = pathToFileURL(this.at(place))
        return { uri: statSync(this.at(place)).isDirectory() ? `${href}/` : href }
      },
    },
    Preferences: { set() {}, remove() {} },
    SplashScreen: { hide: async () => void (this.firstSight = await this.page.locator('#app').innerText()) },
    StatusBar: { setStyle() {} },
    WebView: {
      getServerBasePath: () => ({ path: this.resources }),
      setServerBasePath: ({ path }) => {
        this.resources = path
        void this.page.goto(app)
      },
      persistServerBasePath() {},
    },
  }

  async start() {
    await this.page.exposeFunction('callPhone', async (plugin: string, method: string, options: object) => {
      try {
        return { success: true, data: await this.plugins[plugin]![method]!(options) }
      } catch (error) {
        return { success: false, error: { message: String(error) } }
      }
    })
    const headers = Object.entries(this.plugins).map(([name, methods]) => ({
      name,
      methods: [
        { name: 'addListener' },
        { name: 'removeListener' },
        ...Object.keys(methods).map((name) => ({ name, rtype: 'promise' })),
      ],
    }))
    await this.page.addInitScript(
      `(${connect})()\n${bridge}\nCapacitor.PluginHeaders = ${JSON.stringify(headers)}`,
    )
    await this.page.route(`${app}/**`, (route) => {
      const name = decodeURIComponent(new URL(route.request().url()).pathname)
      const path = name.startsWith(kept)
        ? name.slice(kept.length)
        : join(this.resources, extname(name) ? name : 'index.html')
      return existsSync(path) ? route.fulfill({ path }) : route.abort()
    })
    await this.page.route(`${service}/**`, async (route) => {
      const url = route.request().url().replace(service, this.origin)
      await route.fulfill({ response: await route.fetch({ url }) })
    })
  }

  /** The phone's own button. */
  pressBack = () => this.page.evaluate(() => (window as any).tellApp('backButton', { canGoBack: false }))
}

/** Capacitor's bridge ends here, inside the page. */
function connect() {
  const phone = window as any
  const listeners: Record<string, object> = {}
  const answer = (result: object) => phone.androidBridge.onmessage({ data: JSON.stringify(result) })
  phone.WEBVIEW_SERVER_URL = location.origin
  phone.androidBridge = {
    async postMessage(message: string) {
      const { callbackId, pluginId, methodName, options } = JSON.parse(message)
      if (methodName === 'addListener') listeners[options.eventName] = { callbackId, save: true }
      else if (methodName !== 'removeListener')
        answer({ callbackId, ...(await phone.callPhone(pluginId, methodName, options)) })
    },
  }
  phone.tellApp = (event: string, data: object) => answer({ ...listeners[event], success: true, data })
}

/** The app, built for phones, runs on an Android one. */
export const test = base.extend<{ phone: Phone }, { build: string }>({
  build: [
    async ({}, use, { parallelIndex, project }) => {
      const folder = `${project.outputDir}/phone-${parallelIndex}`
      const env = { ...process.env, VITE_SERVICE_ORIGIN: service, OUT_DIR: folder }
      await promisify(exec)('npx vite build --bypass-lock --logLevel warn', { env })
      await use(folder)
    },
    { scope: 'worker', timeout: 300_000 },
  ],
  baseURL: app,
  phone: [
    async ({ page, origin, build }, use, testInfo) => {
      const phone = new Phone(page, origin, testInfo.outputPath('phone'), build)
      await phone.start()
      await use(phone)
      await page.unrouteAll({ behavior: 'ignoreErrors' })
    },
    { auto: true },
  ],
})
