/** The maximum width of a line in a label. A Chinese letter has the width 1, a Latin letter or digit about half. */
const maxLineWidth = 3
const widthOf = (text: string) => [...text].reduce((sum, letter) => sum + (letter < '⺀' ? 0.55 : 1), 0)

function beginningOf(text: string, width: number) {
  let beginning = ''
  for (const letter of text) {
    if (widthOf(beginning + letter) > width) break
    beginning += letter
  }
  return beginning
}

/**
 * Splits a long name into two lines and shortens it. People without a portrait are drawn as a circle around their
 * name, and a long name would make this circle too large. The graph's tooltip contains the whole name.
 */
export function labelOf(name: string) {
  const width = widthOf(name)
  if (width <= maxLineWidth) return name
  const first = beginningOf(name, Math.min(Math.ceil(width / 2), maxLineWidth))
  const rest = name.slice(first.length)
  return `${first}\n${widthOf(rest) > maxLineWidth ? `${beginningOf(rest, maxLineWidth - 1)}…` : rest}`
}
