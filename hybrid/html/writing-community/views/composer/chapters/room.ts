/** Separates an appended chapter from the text before it. */
const separator = '\n\n'

export const firstCharacters = (text: string, count: number) => [...text].slice(0, count).join('')

/**
 * Returns how many characters of an imported chapter fit into a post: `replaceLimit` if the chapter replaces the
 * post's text, `appendLimit` if the chapter is added after the text.
 */
export function roomFor(chapter: string, body: string, limit: number) {
  const replaceLimit = Math.min(limit, [...chapter].length)
  const appendLimit = Math.max(0, Math.min(replaceLimit, limit - [...body].length - separator.length))
  return { replaceLimit, appendLimit }
}

export const appendText = (body: string, text: string) => body + separator + text
