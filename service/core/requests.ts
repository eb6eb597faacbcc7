import type { Context } from 'hono'
import type { OpenCall, Store } from './call.ts'
import { pictureSize } from './pictures.ts'
import { userOfToken } from './tokens.ts'

/** A received request, as tests get it from `/__service/requests`. */
export interface LoggedRequest {
  method: string
  url: string
  file: string
  action: string
  headers: Record<string, string>
  body: unknown
}

const fileOf = (path: string) => decodeURIComponent(path).split('/').at(-1) ?? ''

export async function readCall(
  context: Context,
  store: Store,
): Promise<{ call: OpenCall; log: LoggedRequest }> {
  const request = context.req.raw
  const url = new URL(request.url)
  const { text, body } = await readBody(request)
  const query = Object.fromEntries(url.searchParams)
  const token = request.headers.get('Authorization')?.replace(/^Bearer\s*/, '') || query.token || ''
  const file = fileOf(url.pathname)
  return {
    call: { store, user: userOfToken(store, token), query, body, text, origin: url.origin, token },
    log: {
      method: request.method,
      url: request.url,
      file,
      action: actionOf(file, query, body),
      headers: Object.fromEntries(request.headers),
      body: await describeBody(body, text),
    },
  }
}

/** Returns the action of a request. It is in the URL, and for `generate_cover.php` it can be in the body instead. */
const actionOf = (file: string, query: Record<string, string>, body: Record<string, any>) =>
  query.action ?? (file === 'generate_cover.php' && typeof body.action === 'string' ? body.action : '')

async function readBody(request: Request): Promise<{ text: string; body: Record<string, any> }> {
  if (request.method === 'GET' || request.method === 'HEAD') return { text: '', body: {} }
  const type = request.headers.get('Content-Type') ?? ''
  if (type.startsWith('multipart/form-data')) {
    const fields = await request.formData()
    const valueOf = (name: string) => (name.endsWith('[]') ? fields.getAll(name) : fields.get(name))
    return { text: '', body: Object.fromEntries([...fields.keys()].map((name) => [name, valueOf(name)])) }
  }
  const text = await request.text()
  // The app sends some paid requests as JSON although their content type is that of a form. The price was quoted for
  // exactly this JSON text, so the app must not turn it into form fields.
  if (/^\s*[[{]/.test(text) || !type.includes('form-urlencoded')) return { text, body: parseRecord(text) }
  return { text, body: Object.fromEntries(new URLSearchParams(text)) }
}

function parseRecord(text: string) {
  try {
    const value = JSON.parse(text)
    return value && typeof value === 'object' ? value : {}
  } catch {
    return {}
  }
}

async function describeBody(body: Record<string, any>, text: string) {
  if (text && !Object.keys(body).length) return text
  const fields = await Promise.all(
    Object.entries(body).map(async ([name, value]) => [
      name,
      Array.isArray(value) ? await Promise.all(value.map(describeFile)) : await describeFile(value),
    ]),
  )
  return Object.fromEntries(fields)
}

async function describeFile(file: unknown) {
  if (!(file instanceof File)) return file
  const size = pictureSize(new Uint8Array(await file.arrayBuffer()))
  return { name: file.name, type: file.type, size: file.size, ...size }
}
