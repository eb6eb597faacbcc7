/** The patterns that find the chapter's title in an outline, the most reliable first. */
const titlePatterns = [
  /章节标题[：:]\s*([^\n\r\u2028\u2029]+)(?=\n|$)/,
  /【章节标题[：:]\s*([^】\n\r]+)】/,
  /【标题[：:]\s*([^】\n\r]+)】/,
  /标题[：:]\s*([^\n\r\u2028\u2029]+)(?=\n|$)/,
  /第\d+章\s*([^\n\r\u2028\u2029]+)(?=\n|$)/,
]

/**
 * Returns the title that is marked in the outline of a chapter, for example with `标题：`. If none is marked, returns
 * the first line, or an empty text if the outline starts with a number such as `第3章`.
 */
export function extractChapterTitle(outline: string): string {
  const labelledTitle = titlePatterns
    .map((pattern) => pattern.exec(outline)?.[1])
    .find((found) => found !== undefined)
  const startsWithNumber = /^\s*第\d+章/.test(outline)
  const title = labelledTitle ?? (startsWithNumber ? '' : outline.trim().split('\n')[0]!)
  return title.replace(/[*★✧✦☆✪✫【】[\]]/g, '').trim()
}
