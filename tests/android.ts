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
const storedFilePrefix = '/_capacitor_file_'
const bridge = readFileSync(
  join(import.meta.dirname, '../node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'),
  'utf8',
)

interface FileLocation {
  directory: string
  path: string
}
interface OutgoingRequest {
  url: string
  method?: string
  headers?: Record<string, string>
  data?: string
}

/** Simulates Android and the Capacitor plugins that the tests need. */
class Phone {
  isAppMinimized = false
  /** If true, files can still be downloaded, but unpacking them fails because the storage is full. */
  isStorageFull = false
  /** The text on the page at the moment when the splash screen was hidden. */
  textAfterSplash = ''
  /** The content of the next file that the app downloads. */
  download = Buffer.alloc(0)
  /** The photo that the user picks in the album. A promise simulates a photo that the phone loads from the cloud. */
  photo: Buffer | Promise<Buffer> = Buffer.alloc(0)
  private readonly connections = new Agent({ keepAlive: true })

  constructor(
    private readonly page: Page,
    private readonly origin: string,
    private readonly disk: string,
    /** The folder with the app's web files that are in use. An update replaces it. */
    private resources: string,
  ) {}

  /**
   * Sends a request. If a reused connection breaks, the request is sent again without the app knowing, as Android
   * does.
   */
  private send = (outgoing: OutgoingRequest): Promise<IncomingMessage> =>
    new Promise((resolve, reject) => {
      const { url, method, headers, data } = outgoing
      const options = { method, headers, agent: this.connections }
      const sent = request(url.replace(service, this.origin), options, resolve)
      sent.on('error', (error) => (sent.reusedSocket ? resolve(this.send(outgoing)) : reject(error)))
      sent.end(data)
    })

  /** Packs the app's web files into a zip file, like the one that the app downloads for an update. */
  packResources() {
    const names = readdirSync(this.resources, { recursive: true, encoding: 'utf8' }).filter(extname)
    const files = names.map((name) => [name, readFileSync(join(this.resources, name))])
    return Buffer.from(zipSync(Object.fromEntries(files)))
  }

  private pathOf = ({ directory, path }: FileLocation) => join(this.disk, directory, path)

  private write(place: FileLocation, data: Buffer) {
    mkdirSync(dirname(this.pathOf(place)), { recursive: true })
    writeFileSync(this.pathOf(place), data)
  }

  private readonly plugins: Record<string, Record<string, (options: any) => unknown>> = {
    App: { minimizeApp: () => void (this.isAppMinimized = true) },
    Camera: {
      pickImages: async () => {
        const webPath = `data:image/jpeg;base64,${(await this.photo).toString('base64')}`
        return { photos: [{ webPath, format: 'jpeg' }] }
      },
    },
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
        if (this.isStorageFull) throw new Error('write failed: ENOSPC (No space left on device)')
        this.write(place, Buffer.from(data, 'base64'))
      },
      readdir: (place) => ({ files: readdirSync(this.pathOf(place)).map((name) => ({ name })) }),
      rmdir: (place) => rmSync(this.pathOf(place), { recursive: true }),
      deleteFile: (place) => rmSync(this.pathOf(place)),
      getUri: (place) => {
        const { href } = pathToFileURL(this.pathOf(place))
        return { uri: statSync(this.pathOf(place)).isDirectory() ? `${href}/` : href }
      },
    },
    Preferences: { set() {}, remove() {} },
    SplashScreen: {
      hide: async () => void (this.textAfterSplash = await this.page.locator('#app').innerText()),
    },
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
      `(${connectBridge})()\n${bridge}\nCapacitor.PluginHeaders = ${JSON.stringify(headers)}`,
    )
    await this.page.route(`${app}/**`, (route) => {
      const name = decodeURIComponent(new URL(route.request().url()).pathname)
      const path = name.startsWith(storedFilePrefix)
        ? name.slice(storedFilePrefix.length)
        : join(this.resources, extname(name) ? name : 'index.html')
      return existsSync(path) ? route.fulfill({ path }) : route.abort()
    })
    await this.page.route(`${service}/**`, async (route) => {
      const url = route.request().url().replace(service, this.origin)
      await route.fulfill({ response: await route.fetch({ url }) })
    })
  }

  pressBack = () => this.page.evaluate(() => (window as any).tellApp('backButton', { canGoBack: false }))
}

/**
 * Runs inside the page. Replaces the Android side of Capacitor's bridge: passes the calls of the app to the class
 * `Phone`, which simulates Android.
 */
function connectBridge() {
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

/** Runs each test in a build of the app for phones, on a simulated Android phone. */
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
