import { parseServiceJson } from './reply-fields'
import { encodeBody, readHeaders, readText, withParams, type HeadersAndBody } from './http-parts'
import { appBridge, toBridgeRequest } from './app-bridge'
import { createLocalFile, type LocalFile } from './local-file'
import { hasPhonePlugins } from './runtime'

export interface HttpRequest {
  url: string
  /** If missing, POST is used for requests with `data`, and GET for all others. */
  method?: string
  headers?: Record<string, string>
  /** Added to the query of the address. Fields that are null or undefined are left out. */
  params?: Record<string, unknown>
  /**
   * A record is sent as JSON, or as a form if the `Content-Type` header says so. Text is sent unchanged, and FormData
   * as multipart.
   */
  data?: unknown
  /**
   * The request fails if no data was sent or received for this many milliseconds. Phones do not report this, so there
   * the limit applies to the whole request. 0 means no limit.
   */
  timeout?: number
  signal?: AbortSignal
}

export interface HttpReply {
  status: number
  /** The names of the headers are in lower case. */
  headers: Record<string, string>
  /** The parsed JSON, or the text if it is not JSON. */
  data: any
}

export interface HttpStream {
  status: number
  /** Always empty if the service uses HTTP/2. */
  statusText: string
  headers: Record<string, string>
  body: AsyncIterable<Uint8Array>
}

const failureCodes = { 'Network error': -1, timeout: -2, abort: -3 }

/**
 * Thrown if no reply arrives, or if a download gets an error status. The API layer looks for keywords in the message
 * to choose the text for the user, so do not change it.
 */
export class HttpFailure extends Error {
  /** The HTTP status, or a negative number if no reply arrived. */
  readonly code: number

  constructor(reason: keyof typeof failureCodes | number) {
    super(`request:fail ${typeof reason === 'number' ? `HTTP ${reason}` : reason}`)
    this.code = typeof reason === 'number' ? reason : failureCodes[reason]
  }
}

const loadPhoneHttp = () => import('./http-phone')
/**
 * Whether the phone's own HTTP client can send a body of bytes, such as a form. On Android 7 and older it would send
 * an empty body, so forms are sent by the web view there.
 */
const canSendBytes = () => !/Android [1-7]\b/.test(navigator.userAgent)
const defaultTimeout = 60_000

interface Limits {
  timeout?: number
  signal?: AbortSignal
}

/**
 * Runs a request, and fails if it is aborted or takes too long. `run` calls `restartTimeout` whenever data was sent
 * or received.
 */
async function withTimeout<T>(
  { timeout = defaultTimeout, signal }: Limits,
  run: (signal: AbortSignal, restartTimeout: () => void) => Promise<T>,
): Promise<T> {
  const controller = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  let stop!: (failure: HttpFailure) => void
  const stopped = new Promise<never>((_, reject) => (stop = reject))
  const end = (kind: 'timeout' | 'abort') => {
    stop(new HttpFailure(kind))
    controller.abort()
  }
  const abort = () => end('abort')
  const restartTimeout = () => {
    clearTimeout(timer)
    if (timeout > 0) timer = setTimeout(end, timeout, 'timeout')
  }
  if (signal?.aborted) throw new HttpFailure('abort')
  signal?.addEventListener('abort', abort)
  restartTimeout()
  try {
    return await Promise.race([stopped, run(controller.signal, restartTimeout)])
  } catch (error) {
    throw error instanceof HttpFailure ? error : new HttpFailure('Network error')
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', abort)
  }
}

interface Outgoing extends HeadersAndBody {
  url: string
  method: string
}

function encodeRequest({ url, method, headers = {}, params, data }: HttpRequest): Outgoing {
  const verb = (method ?? (data === undefined || data === null ? 'GET' : 'POST')).toUpperCase()
  const bodyless = verb === 'GET' || verb === 'HEAD'
  return { url: withParams(url, params), method: verb, ...encodeBody(bodyless ? undefined : data, headers) }
}

/** Sends a request. Resolves with every reply, whatever its status, and rejects only if no reply arrived. */
export function request(options: HttpRequest): Promise<HttpReply> {
  if (appBridge.request) return appBridge.request(toBridgeRequest(options))
  const { url, ...fetchOptions } = encodeRequest(options)
  return withTimeout(options, async (signal, restartTimeout) => {
    if (hasPhonePlugins && (canSendBytes() || !(fetchOptions.body instanceof FormData)))
      return (await loadPhoneHttp()).sendNatively({ url, ...fetchOptions })
    const reply = await fetch(url, { ...fetchOptions, signal })
    const text = await readText(chunks(reply.body), restartTimeout)
    return { status: reply.status, headers: readHeaders(reply.headers), data: parseServiceJson(text) }
  })
}

/** Sends a form with files. On phones `onProgress` is called only at the end. */
export function upload(
  options: HttpRequest & { data: FormData; onProgress?: (percent: number) => void },
): Promise<HttpReply> {
  const { onProgress } = options
  if (hasPhonePlugins || !onProgress)
    return request(options).then((reply) => {
      onProgress?.(100)
      return reply
    })
  const { url, method, headers, body } = encodeRequest(options)
  return withTimeout(
    options,
    (signal, restartTimeout) =>
      new Promise((resolve, reject) => {
        // `fetch` does not report how much of the body was sent.
        const transfer = new XMLHttpRequest()
        transfer.open(method, url)
        for (const [name, value] of Object.entries(headers)) transfer.setRequestHeader(name, value)
        transfer.upload.onprogress = ({ loaded, total }) => {
          restartTimeout()
          if (total) onProgress(Math.round((loaded / total) * 100))
        }
        transfer.onload = () => {
          const lines = transfer.getAllResponseHeaders().trim().split(/\r?\n/)
          const replyHeaders = lines.map((line) => line.split(/:\s*(.*)/s, 2) as [string, string])
          resolve({
            status: transfer.status,
            headers: readHeaders(replyHeaders),
            data: parseServiceJson(transfer.responseText),
          })
        }
        transfer.onerror = reject
        signal.addEventListener('abort', () => transfer.abort())
        transfer.send(body as XMLHttpRequestBodyInit)
      }),
  )
}

async function* chunks(
  body: ReadableStream<Uint8Array> | null,
  onEnd = () => {},
): AsyncGenerator<Uint8Array, void> {
  const reader = body?.getReader()
  try {
    for (;;) {
      const part = await reader?.read()
      if (!part || part.done) return
      yield part.value
    }
  } finally {
    onEnd()
    // Closes the connection if the caller has stopped reading early.
    reader?.cancel().catch(() => {})
  }
}

/**
 * Opens a reply that is read while it arrives, such as a text that AI is writing. Phones use the `fetch` of the web
 * view for this, because their own HTTP client returns only complete replies. The time limit ends when the reply
 * begins.
 */
export async function openStream(options: HttpRequest): Promise<HttpStream> {
  const { signal } = options
  const { url, ...fetchOptions } = encodeRequest(options)
  const controller = new AbortController()
  const abort = () => controller.abort()
  const release = () => signal?.removeEventListener('abort', abort)
  signal?.addEventListener('abort', abort)
  try {
    const reply = await withTimeout(options, (timeoutSignal) => {
      timeoutSignal.addEventListener('abort', abort)
      return fetch(url, { ...fetchOptions, signal: controller.signal })
    })
    const read = async function* () {
      try {
        yield* chunks(reply.body, release)
      } catch {
        throw new HttpFailure(signal?.aborted ? 'abort' : 'Network error')
      }
    }
    const { status, statusText } = reply
    return { status, statusText, headers: readHeaders(reply.headers), body: read() }
  } catch (error) {
    release()
    throw error
  }
}

export interface DownloadRequest extends Limits {
  url: string
  headers?: Record<string, string>
  /** `total` is 0 if the service does not say how large the file is. */
  onProgress?: (received: number, total: number) => void
}

const fileNameIn = (url: string) => {
  const name = new URL(url, location.href).pathname.split('/').pop() ?? ''
  try {
    return decodeURIComponent(name) || 'file'
  } catch {
    return name
  }
}

/** Downloads a file, and rejects for every status other than success. */
export function download(options: DownloadRequest): Promise<LocalFile> {
  const { url, headers, onProgress } = options
  return withTimeout(options, async (signal, restartTimeout) => {
    const report = (received: number, total: number) => {
      restartTimeout()
      onProgress?.(received, total)
    }
    if (hasPhonePlugins && /^https?:/.test(url))
      return (await loadPhoneHttp()).downloadNatively({
        url,
        headers,
        name: fileNameIn(url),
        onProgress: report,
      })
    const reply = await fetch(url, { headers, signal })
    if (!reply.ok) throw new HttpFailure(reply.status)
    const total = Number(reply.headers.get('content-length')) || 0
    const parts: Uint8Array[] = []
    let received = 0
    for await (const part of chunks(reply.body)) {
      parts.push(part)
      received += part.length
      report(received, total)
    }
    const type = reply.headers.get('content-type')?.split(';')[0] ?? ''
    return createLocalFile(new Blob(parts as BlobPart[], { type }), fileNameIn(url))
  })
}
