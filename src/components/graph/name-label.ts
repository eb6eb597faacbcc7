/** In characters as wide as Chinese ones: letters and digits take half the room. */
const line = 3
const widthOf = (text: string) => [...text].reduce((sum, letter) => sum + (letter < '⺀' ? 0.55 : 1), 0)

function beginningOf(text: string, width: number) {
  let beginning = ''
  for (const letter of text) {
    if (widthOf(beginning + letter) > width) break
    beginning += letter
  }
  return beginning
}

/** A long name would blow its circle up: it takes two lines, and the whole one shows under the pointer. */
export function labelOf(name: string) {
  const width = widthOf(name)
  if (width <= line) return name
  const first = beginningOf(name, Math.min(Math.ceil(width / 2), line))
  const rest = name.slice(first.length)
  return `${first}\n${widthOf(rest) > line ? `${beginningOf(rest, line - 1)}…` : rest}`
}
