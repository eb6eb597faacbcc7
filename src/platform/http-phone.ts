import { Capacitor, CapacitorHttp, type HttpOptions } from '@capacitor/core'
import { HttpFailure, type HttpReply } from './http'
import { readHeaders, type OutgoingBody } from './http-parts'
import { parseJson } from './json'
import { localFile, toBase64, type LocalFile } from './local-file'
import { normalizeFields } from './reply-fields'
import { writeMultipart } from './multipart'
import { platform } from './runtime'

interface Message extends OutgoingBody {
  url: string
  method: string
}

/**
 * When a connection breaks that has served before, Android sends the request again by itself: an order would be carried
 * out twice, and nobody here would know. So no connection serves twice.
 */
const servesOnce: Record<string, string> = platform === 'android' ? { Connection: 'close' } : {}

/** In place of JSON that it cannot read, an empty reply included, an iPhone hands over a sentence of its own. */
const isOwnSentence = (type: string | undefined, data: unknown) =>
  platform === 'ios' && typeof data === 'string' && Boolean(type?.includes('json'))

/** The phone's own HTTP knows no origin, so the service need not allow the app's. */
export async function sendNatively({ url, method, headers, body }: Message): Promise<HttpReply> {
  const options: HttpOptions = { url, method, headers: { ...headers, ...servesOnce }, data: body }
  if (body instanceof FormData) {
    // The plugin's own multipart loses Chinese file names.
    const written = writeMultipart(body)
    options.headers = { ...options.headers, 'Content-Type': written.type }
    options.data = await toBase64(written)
    options.dataType = 'file'
  }
  const reply = await CapacitorHttp.request(options)
  const { status, data } = reply
  const read = readHeaders(Object.entries(reply.headers))
  return {
    status,
    headers: read,
    data: isOwnSentence(read['content-type'], data) ? '' : normalizeFields(parseJson(data)),
  }
}

interface NativeDownload {
  url: string
  headers?: Record<string, string>
  name: string
  report: (received: number, total: number) => void
}

/**
 * The plugin does not say why there is no file. The first byte is asked for, since Android hides the status of a failed
 * HEAD as well.
 */
async function rejectDownload(url: string, headers: Record<string, string> = {}): Promise<never> {
  const { status } = await sendNatively({ url, method: 'GET', headers: { ...headers, Range: 'bytes=0-0' } })
  throw new HttpFailure(status >= 400 ? status : 'Network error')
}

let lastDownload = 0

export async function downloadNatively({ url, headers, name, report }: NativeDownload): Promise<LocalFile> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const path = `download-${Date.now()}-${++lastDownload}`
  const progress = await Filesystem.addListener('progress', (state) => {
    if (state.url === url) report(state.bytes, state.contentLength)
  })
  try {
    await Filesystem.downloadFile({
      url,
      headers: { ...headers, ...servesOnce },
      path,
      directory: Directory.Cache,
      progress: true,
    }).catch(() => rejectDownload(url, headers))
    const { uri } = await Filesystem.getUri({ path, directory: Directory.Cache })
    const blob = await (await fetch(Capacitor.convertFileSrc(uri))).blob()
    return localFile(blob, name)
  } finally {
    void progress.remove()
    void Filesystem.deleteFile({ path, directory: Directory.Cache }).catch(() => {})
  }
}
