/** Between the text that stands there and what follows it. */
const gap = '\n\n'

export const firstCharacters = (text: string, count: number) => [...text].slice(0, count).join('')

/** How many characters of a chapter can take the place of a text, or follow it. */
export function roomFor(chapter: string, body: string, limit: number) {
  const replaceCount = Math.min(limit, [...chapter].length)
  const appendCount = Math.max(0, Math.min(replaceCount, limit - [...body].length - gap.length))
  return { replaceCount, appendCount }
}

export const appended = (body: string, text: string) => body + gap + text
