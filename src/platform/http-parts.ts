const asText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))

function pairs(values: object): [string, string][] {
  return Object.entries(values)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => [key, asText(value)])
}

export function withParams(url: string, params: object = {}) {
  const query = new URLSearchParams(pairs(params)).toString()
  if (!query) return url
  const [address = '', fragment] = url.split(/#(.*)/s)
  const joint = !address.includes('?') ? '?' : /[?&]$/.test(address) ? '' : '&'
  return `${address}${joint}${query}${fragment === undefined ? '' : `#${fragment}`}`
}

export interface HeadersAndBody {
  headers: Record<string, string>
  body?: string | FormData
}

function toFormData(values: object) {
  const form = new FormData()
  for (const [key, value] of Object.entries(values)) {
    if (value instanceof Blob) form.append(key, value)
    else if (value !== undefined && value !== null) form.append(key, asText(value))
  }
  return form
}

export function encodeBody(data: unknown, givenHeaders: Record<string, string>): HeadersAndBody {
  if (data === undefined || data === null) return { headers: givenHeaders }
  const typeHeaderName = Object.keys(givenHeaders).find((name) => name.toLowerCase() === 'content-type')
  const type = typeHeaderName ? givenHeaders[typeHeaderName]! : 'application/json'
  const isRecord = typeof data === 'object' && !(data instanceof FormData)
  if (data instanceof FormData || (isRecord && type.startsWith('multipart/form-data'))) {
    // The `Content-Type` of a multipart body contains a boundary, which the browser chooses when it sends the body.
    // So the header is left to the browser.
    const headers = { ...givenHeaders }
    delete headers[typeHeaderName ?? '']
    return { headers, body: data instanceof FormData ? data : toFormData(data) }
  }
  const headers = typeHeaderName ? givenHeaders : { ...givenHeaders, 'Content-Type': type }
  if (typeof data === 'string') return { headers, body: data }
  const isForm = isRecord && type.startsWith('application/x-www-form-urlencoded')
  return { headers, body: isForm ? new URLSearchParams(pairs(data)).toString() : JSON.stringify(data) }
}

export const readHeaders = (entries: Iterable<[string, string]>) =>
  Object.fromEntries([...entries].map(([name, value]) => [name.toLowerCase(), value]))

export async function readText(parts: AsyncIterable<Uint8Array>, onPart = () => {}) {
  const decoder = new TextDecoder()
  let text = ''
  for await (const part of parts) {
    onPart()
    text += decoder.decode(part, { stream: true })
  }
  return text + decoder.decode()
}
