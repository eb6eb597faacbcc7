export type PageQuery = Record<string, string>
/** What a query may be built from; empty entries (null, undefined) are left out. */
export type QueryValues = Record<string, string | number | boolean | null | undefined>

/** Undefined for what is no full address. */
export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text)
  } catch {
    return undefined
  }
}

/** Text that is not encoded, or badly, stays as it is. */
export function decoded(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
const decode = (text: string) => decoded(text.replaceAll('+', ' '))

/** The only place that decodes a page's query: values reach the page as plain text. */
export function parseAddress(address: string): { path: string; query: PageQuery } {
  const [path = '', search = ''] = address.replace(/^#/, '').split(/\?(.*)/s)
  const query: PageQuery = {}
  for (const part of search.split('&')) {
    const [key = '', value = ''] = part.split(/=(.*)/s)
    if (key) query[decode(key)] = decode(value)
  }
  return { path: path.replace(/^\/+|\/+$/g, ''), query }
}

export function queryText(values: QueryValues) {
  return Object.entries(values)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
    .join('&')
}

export function formatAddress(path: string, values: QueryValues = {}) {
  const query = queryText(values)
  return `/${path}${query ? `?${query}` : ''}`
}
