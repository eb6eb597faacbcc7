/** Where an outline names its chapter, the surest place first. */
const places = [
  /章节标题[：:]\s*([^\n\r\u2028\u2029]+)(?=\n|$)/,
  /【章节标题[：:]\s*([^】\n\r]+)】/,
  /【标题[：:]\s*([^】\n\r]+)】/,
  /标题[：:]\s*([^\n\r\u2028\u2029]+)(?=\n|$)/,
  /第\d+章\s*([^\n\r\u2028\u2029]+)(?=\n|$)/,
]

/** The title that an outline gives its chapter; empty when it gives none. */
export function extractChapterTitle(outline: string): string {
  const named = places.map((place) => place.exec(outline)?.[1]).find((found) => found !== undefined)
  const isOnlyNumbered = /^\s*第\d+章/.test(outline)
  const title = named ?? (isOnlyNumbered ? '' : outline.trim().split('\n')[0]!)
  return title.replace(/[*★✧✦☆✪✫【】[\]]/g, '').trim()
}
