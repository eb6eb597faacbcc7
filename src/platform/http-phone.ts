import { Capacitor, CapacitorHttp, type HttpOptions } from '@capacitor/core'
import { HttpFailure, type HttpReply } from './http'
import { readHeaders, type HeadersAndBody } from './http-parts'
import { parseJson } from './json'
import { createLocalFile, toBase64, type LocalFile } from './local-file'
import { normalizeFields } from './reply-fields'
import { encodeMultipart } from './multipart'
import { platform } from './runtime'

interface NativeRequest extends HeadersAndBody {
  url: string
  method: string
}

/**
 * When a reused connection breaks, Android sends the request again by itself. An order would then be carried out
 * twice without the app noticing, so connections are closed after each request.
 */
const closeConnectionHeaders: Record<string, string> = platform === 'android' ? { Connection: 'close' } : {}

/**
 * On iPhones, `CapacitorHttp` replaces an empty or broken JSON reply with an error text. So if the data of a JSON
 * reply is a text, the reply could not be parsed.
 */
const isParseError = (type: string | undefined, data: unknown) =>
  platform === 'ios' && typeof data === 'string' && Boolean(type?.includes('json'))

/**
 * Sends a request with the phone's HTTP client instead of the web view's. The phone's client sends no origin, so the
 * service does not have to allow requests from the app's origin.
 */
export async function sendNatively({ url, method, headers, body }: NativeRequest): Promise<HttpReply> {
  const options: HttpOptions = { url, method, headers: { ...headers, ...closeConnectionHeaders }, data: body }
  if (body instanceof FormData) {
    // The plugin's own multipart encoding loses Chinese file names.
    const multipart = encodeMultipart(body)
    options.headers = { ...options.headers, 'Content-Type': multipart.type }
    options.data = await toBase64(multipart)
    options.dataType = 'file'
  }
  const reply = await CapacitorHttp.request(options)
  const { status, data } = reply
  const replyHeaders = readHeaders(Object.entries(reply.headers))
  return {
    status,
    headers: replyHeaders,
    data: isParseError(replyHeaders['content-type'], data) ? '' : normalizeFields(parseJson(data)),
  }
}

interface NativeDownload {
  url: string
  headers?: Record<string, string>
  name: string
  onProgress: (received: number, total: number) => void
}

/**
 * The plugin does not say why a download has failed. So this requests the first byte of the file again, and throws an
 * error with the status of that reply. A HEAD request would not help, because Android hides the status of a failed
 * HEAD request too.
 */
async function throwDownloadFailure(url: string, headers: Record<string, string> = {}): Promise<never> {
  const { status } = await sendNatively({ url, method: 'GET', headers: { ...headers, Range: 'bytes=0-0' } })
  throw new HttpFailure(status >= 400 ? status : 'Network error')
}

let downloadCount = 0

export async function downloadNatively({
  url,
  headers,
  name,
  onProgress,
}: NativeDownload): Promise<LocalFile> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const path = `download-${Date.now()}-${++downloadCount}`
  const progress = await Filesystem.addListener('progress', (state) => {
    if (state.url === url) onProgress(state.bytes, state.contentLength)
  })
  try {
    await Filesystem.downloadFile({
      url,
      headers: { ...headers, ...closeConnectionHeaders },
      path,
      directory: Directory.Cache,
      progress: true,
    }).catch(() => throwDownloadFailure(url, headers))
    const { uri } = await Filesystem.getUri({ path, directory: Directory.Cache })
    const blob = await (await fetch(Capacitor.convertFileSrc(uri))).blob()
    return createLocalFile(blob, name)
  } finally {
    void progress.remove()
    void Filesystem.deleteFile({ path, directory: Directory.Cache }).catch(() => {})
  }
}
