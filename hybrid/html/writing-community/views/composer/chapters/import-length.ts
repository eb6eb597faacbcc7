/** Separates an appended chapter from the text before it. */
const separator = '\n\n'

export const firstCharacters = (text: string, count: number) => [...text].slice(0, count).join('')

/**
 * Returns the length of the part of an imported chapter that fits into a post: `replaceLength` if the chapter
 * replaces the post's text, `appendLength` if the chapter is added after the text.
 */
export function importLengths(chapter: string, body: string, limit: number) {
  const replaceLength = Math.min(limit, [...chapter].length)
  const appendLength = Math.max(0, Math.min(replaceLength, limit - [...body].length - separator.length))
  return { replaceLength, appendLength }
}

export const appendText = (body: string, text: string) => body + separator + text
