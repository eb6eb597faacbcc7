import { openLink } from '@/shell/link-router'

export interface AssistantSource {
  id?: number | string
  url?: string
  title?: string
  /** Who published it. */
  source?: string
}

/** Nothing but a plain web address: no name or password in front of the host, no character that hides where it leads. */
const isSafe = (url: unknown): url is string =>
  typeof url === 'string' &&
  /^https:\/\/[^\s/]/i.test(url) &&
  !/^https:\/\/[^/?#]*@/i.test(url) &&
  !/[\u0000-\u0020\\]/.test(url)

const safeSources = (sources: AssistantSource[]) =>
  sources.flatMap(({ url, ...source }, index) => (isSafe(url) ? [{ ...source, url, place: index + 1 }] : []))

/** Where each citation, such as `[2]`, leads. */
export const citationsOf = (sources: AssistantSource[]) =>
  new Map(
    safeSources(sources).map(({ id, url, place }) => [
      `[${String(id || place).replace(/^\[|\]$/g, '')}]`,
      url,
    ]),
  )

/** One row an address. */
export function sourceRows(sources: AssistantSource[]) {
  const rows = new Map<string, { url: string; title: string; publisher: string }>()
  for (const { url, title, source, place } of safeSources(sources))
    if (!rows.has(url)) rows.set(url, { url, title: title || `来源 ${place}`, publisher: source || '' })
  return [...rows.values()]
}

/** The text in pieces; a citation that leads somewhere has an address. */
export const linkCitations = (text: string, citations: Map<string, string>) =>
  text
    .split(/(\[\d+\])/)
    .filter(Boolean)
    .map((piece) => ({ text: piece, url: citations.get(piece) }))

export const openSource = (url: string) => openLink(url, { title: '资料来源', requireAuth: false })
