import { openLink } from '@/shell/link-router'

export interface AssistantSource {
  id?: number | string
  url?: string
  title?: string
  /** The name of the publisher. */
  source?: string
}

/**
 * Accepts only https addresses that cannot hide where they lead: without a user name in front of the host, and
 * without spaces, backslashes or control characters.
 */
const isSafeUrl = (url: unknown): url is string =>
  typeof url === 'string' &&
  /^https:\/\/[^\s/]/i.test(url) &&
  !/^https:\/\/[^/?#]*@/i.test(url) &&
  !/[\u0000-\u0020\\]/.test(url)

const safeSources = (sources: AssistantSource[]) =>
  sources.flatMap(({ url, ...source }, index) =>
    isSafeUrl(url) ? [{ ...source, url, number: index + 1 }] : [],
  )

/** Maps each citation in the text, such as `[2]`, to the web address of its source. */
export const citationsOf = (sources: AssistantSource[]) =>
  new Map(
    safeSources(sources).map(({ id, url, number }) => [
      `[${String(id || number).replace(/^\[|\]$/g, '')}]`,
      url,
    ]),
  )

/** Returns the sources for the list below the result. An address that occurs several times is listed once. */
export function sourceRows(sources: AssistantSource[]) {
  const rows = new Map<string, { url: string; title: string; publisher: string }>()
  for (const { url, title, source, number } of safeSources(sources))
    if (!rows.has(url)) rows.set(url, { url, title: title || `来源 ${number}`, publisher: source || '' })
  return [...rows.values()]
}

/** Divides a text at its citations. A citation whose source can be opened gets the address as `url`. */
export const linkCitations = (text: string, citations: Map<string, string>) =>
  text
    .split(/(\[\d+\])/)
    .filter(Boolean)
    .map((piece) => ({ text: piece, url: citations.get(piece) }))

export const openSource = (url: string) => openLink(url, { title: '资料来源', requireAuth: false })
