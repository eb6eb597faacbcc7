export type PageQuery = Record<string, string>
/** The values from which a query is built. Fields that are null or undefined are left out. */
export type QueryValues = Record<string, string | number | boolean | null | undefined>

export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text)
  } catch {
    return undefined
  }
}

export function decodeIfPossible(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
const decodeQueryPart = (text: string) => decodeIfPossible(text.replaceAll('+', ' '))

/**
 * Reads the path and the query of a page address. The values are already decoded: pages must not decode them again.
 */
export function parseAddress(address: string): { path: string; query: PageQuery } {
  const [path = '', search = ''] = address.replace(/^#/, '').split(/\?(.*)/s)
  const query: PageQuery = {}
  for (const part of search.split('&')) {
    const [key = '', value = ''] = part.split(/=(.*)/s)
    if (key) query[decodeQueryPart(key)] = decodeQueryPart(value)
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
