import { parseReply } from './reply-fields'
import { encodeBody, readHeaders, readText, withParams, type OutgoingBody } from './http-parts'
import { appBridge, toBridgeRequest } from './app-bridge'
import type { LocalFile } from './local-file'
import { native } from './runtime'

export interface HttpRequest {
  url: string
  /** GET, or POST when there is data. */
  method?: string
  headers?: Record<string, string>
  /** Appended to the address, encoded; empty entries (null, undefined) are left out. */
  params?: Record<string, unknown>
  /** A record goes out as JSON, or as a form when the headers say so; text as it is; FormData as multipart. */
  data?: unknown
  /** In milliseconds, counted anew whenever a part of the body has moved; 0 waits for ever. */
  timeout?: number
  signal?: AbortSignal
}

export interface HttpReply {
  status: number
  /** Names in lower case. */
  headers: Record<string, string>
  /** Parsed when it is JSON, else text. */
  data: any
}

export interface HttpStream {
  status: number
  /** Empty over HTTP/2. */
  statusText: string
  headers: Record<string, string>
  body: AsyncIterable<Uint8Array>
}

const codes = { 'Network error': -1, timeout: -2, abort: -3 }

/** No reply arrived, or (downloads only) one with a status that is no success. Texts for the user are chosen by its words. */
export class HttpFailure extends Error {
  /** The status, or a negative number for a missing reply. */
  readonly code: number

  constructor(reason: keyof typeof codes | number) {
    super(`request:fail ${typeof reason === 'number' ? `HTTP ${reason}` : reason}`)
    this.code = typeof reason === 'number' ? reason : codes[reason]
  }
}

const phone = () => import('./http-phone')
/** Older Androids send nothing for a body that is given as bytes. */
const sendsBytes = () => !/Android [1-7]\b/.test(navigator.userAgent)
const defaultTimeout = 60_000

interface Limits {
  timeout?: number
  signal?: AbortSignal
}

/** Runs a transfer until it ends, is aborted, or has shown no sign of life for too long. */
async function limited<T>(
  { timeout = defaultTimeout, signal }: Limits,
  run: (signal: AbortSignal, alive: () => void) => Promise<T>,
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
  const alive = () => {
    clearTimeout(timer)
    if (timeout > 0) timer = setTimeout(end, timeout, 'timeout')
  }
  if (signal?.aborted) throw new HttpFailure('abort')
  signal?.addEventListener('abort', abort)
  alive()
  try {
    return await Promise.race([stopped, run(controller.signal, alive)])
  } catch (error) {
    throw error instanceof HttpFailure ? error : new HttpFailure('Network error')
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', abort)
  }
}

interface Outgoing extends OutgoingBody {
  url: string
  method: string
}

function outgoing({ url, method, headers = {}, params, data }: HttpRequest): Outgoing {
  const verb = (method ?? (data === undefined || data === null ? 'GET' : 'POST')).toUpperCase()
  const bodyless = verb === 'GET' || verb === 'HEAD'
  return { url: withParams(url, params), method: verb, ...encodeBody(bodyless ? undefined : data, headers) }
}

/** Resolves for every status; rejects only when no reply arrived. */
export function request(options: HttpRequest): Promise<HttpReply> {
  if (appBridge.request) return appBridge.request(toBridgeRequest(options))
  const { url, ...message } = outgoing(options)
  return limited(options, async (signal, alive) => {
    if (native && (sendsBytes() || !(message.body instanceof FormData)))
      return (await phone()).sendNatively({ url, ...message })
    const reply = await fetch(url, { ...message, signal })
    const text = await readText(chunks(reply.body), alive)
    return { status: reply.status, headers: readHeaders(reply.headers), data: parseReply(text) }
  })
}

export function upload(
  options: HttpRequest & { data: FormData; onProgress?: (percent: number) => void },
): Promise<HttpReply> {
  const { onProgress } = options
  if (native || !onProgress)
    return request(options).then((reply) => {
      onProgress?.(100)
      return reply
    })
  const { url, method, headers, body } = outgoing(options)
  return limited(
    options,
    (signal, alive) =>
      new Promise((resolve, reject) => {
        // fetch cannot tell how much of a body has left.
        const transfer = new XMLHttpRequest()
        transfer.open(method, url)
        for (const [name, value] of Object.entries(headers)) transfer.setRequestHeader(name, value)
        transfer.upload.onprogress = ({ loaded, total }) => {
          alive()
          if (total) onProgress(Math.round((loaded / total) * 100))
        }
        transfer.onload = () => {
          const lines = transfer.getAllResponseHeaders().trim().split(/\r?\n/)
          const replyHeaders = lines.map((line) => line.split(/:\s*(.*)/s, 2) as [string, string])
          resolve({
            status: transfer.status,
            headers: readHeaders(replyHeaders),
            data: parseReply(transfer.responseText),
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
  done = () => {},
): AsyncGenerator<Uint8Array, void> {
  const reader = body?.getReader()
  try {
    for (;;) {
      const part = await reader?.read()
      if (!part || part.done) return
      yield part.value
    }
  } finally {
    done()
    // A reader that stopped early lets go of the connection.
    reader?.cancel().catch(() => {})
  }
}

/**
 * A reply whose body is read while it arrives. The only place that reads the web view's own fetch on a phone: a
 * native reader would go here. The time-out holds until the reply begins.
 */
export async function openStream(options: HttpRequest): Promise<HttpStream> {
  const { signal } = options
  const { url, ...message } = outgoing(options)
  const controller = new AbortController()
  const abort = () => controller.abort()
  const release = () => signal?.removeEventListener('abort', abort)
  signal?.addEventListener('abort', abort)
  try {
    const reply = await limited(options, (ended) => {
      ended.addEventListener('abort', abort)
      return fetch(url, { ...message, signal: controller.signal })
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
  /** The total is 0 when the service does not tell it. */
  onProgress?: (received: number, total: number) => void
}

const nameIn = (url: string) => {
  const name = new URL(url, location.href).pathname.split('/').pop() ?? ''
  try {
    return decodeURIComponent(name) || 'file'
  } catch {
    return name
  }
}

/** Rejects for any status other than success. The file's `url` can be shown until the page is closed. */
export function download(options: DownloadRequest): Promise<LocalFile> {
  const { url, headers, onProgress } = options
  return limited(options, async (signal, alive) => {
    const report = (received: number, total: number) => {
      alive()
      onProgress?.(received, total)
    }
    if (native && /^https?:/.test(url))
      return (await phone()).downloadNatively({ url, headers, name: nameIn(url), report })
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
    const blob = new Blob(parts as BlobPart[], { type })
    return { name: nameIn(url), type, size: blob.size, url: URL.createObjectURL(blob), blob }
  })
}
