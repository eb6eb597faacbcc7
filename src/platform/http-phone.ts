import { Capacitor, CapacitorHttp, type HttpOptions } from '@capacitor/core'
import type { HttpReply } from './http'
import { readHeaders, type OutgoingBody } from './http-parts'
import { parseJson } from './json'
import { localFile, toBase64, type LocalFile } from './local-file'

interface Message extends OutgoingBody {
  url: string
  method: string
}

/** The phone's own HTTP knows no origin, so the service need not allow the app's. */
export async function sendNatively({ url, method, headers, body }: Message): Promise<HttpReply> {
  const options: HttpOptions = { url, method, headers, data: body }
  if (body instanceof FormData) {
    // Written by the web view, since the plugin's own multipart loses Chinese file names.
    const written = new Response(body)
    const type = written.headers.get('content-type')!
    options.headers = { ...headers, 'Content-Type': type }
    options.data = await toBase64(await written.blob())
    options.dataType = 'file'
  }
  const reply = await CapacitorHttp.request(options)
  const { status, data } = reply
  return {
    status,
    headers: readHeaders(Object.entries(reply.headers)),
    data: parseJson(data),
  }
}

interface NativeDownload {
  url: string
  headers?: Record<string, string>
  name: string
  report: (received: number, total: number) => void
}

let lastDownload = 0

export async function downloadNatively({ url, headers, name, report }: NativeDownload): Promise<LocalFile> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const path = `download-${Date.now()}-${++lastDownload}`
  const progress = await Filesystem.addListener('progress', (state) => {
    if (state.url === url) report(state.bytes, state.contentLength)
  })
  try {
    await Filesystem.downloadFile({ url, headers, path, directory: Directory.Cache, progress: true })
    const { uri } = await Filesystem.getUri({ path, directory: Directory.Cache })
    const blob = await (await fetch(Capacitor.convertFileSrc(uri))).blob()
    return localFile(blob, name)
  } finally {
    void progress.remove()
    void Filesystem.deleteFile({ path, directory: Directory.Cache }).catch(() => {})
  }
}
