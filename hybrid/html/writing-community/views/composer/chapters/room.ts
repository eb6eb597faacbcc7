/** Separates an appended chapter from the text before it. */
const separator = '\n\n'

export const firstCharacters = (text: string, count: number) => [...text].slice(0, count).join('')

/** Returns how many characters of the chapter fit if it replaces the text, and if it is appended to it. */
export function roomFor(chapter: string, body: string, limit: number) {
  const replaceCount = Math.min(limit, [...chapter].length)
  const appendCount = Math.max(0, Math.min(replaceCount, limit - [...body].length - separator.length))
  return { replaceCount, appendCount }
}

export const appendText = (body: string, text: string) => body + separator + text
