/** A novel's outline is one text with three headed sections, in this order. */
const headers = {
  background: '故事背景设定：',
  plot: '故事主要情节：',
  highlights: '亮点&简介：',
} as const

export type OutlineSection = keyof typeof headers
type OutlineSections = Record<OutlineSection, string>

const order = Object.keys(headers) as OutlineSection[]

interface Place {
  /** Where the header begins and where the text under it may begin and end. */
  start: number
  from: number
  to: number
}

/** A header counts when it ends its line, or the text; the section runs to the next header behind a blank line. */
function locate(outline: string, section: OutlineSection): Place | null {
  const header = headers[section]
  const found = new RegExp(`${header}(?=\\s*(?:\\n|$))`).exec(outline)
  if (!found) return null
  const from = found.index + header.length
  const later = order.slice(order.indexOf(section) + 1).map((name) => headers[name])
  if (!later.length) return { start: found.index, from, to: outline.length }
  const next = new RegExp(`^\\s*(?=${later.join('|')})|\\n\\n(?=${later.join('|')})`).exec(
    outline.slice(from),
  )
  return { start: found.index, from, to: next ? from + next.index + next[0].length : outline.length }
}

export const parseOutline = (outline: string): OutlineSections => ({
  background: read(outline, 'background'),
  plot: read(outline, 'plot'),
  highlights: read(outline, 'highlights'),
})

function read(outline: string, section: OutlineSection) {
  const place = locate(outline, section)
  return place ? outline.slice(place.from, place.to).trim() : ''
}

/** Writes one section anew and leaves everything else in the text where it is. */
export function replaceSection(outline: string, section: OutlineSection, text: string) {
  const written = `${headers[section]}\n${text}`
  const place = locate(outline, section)
  if (place) return join(outline.slice(0, place.start), written, outline.slice(place.to))
  const next = order
    .slice(order.indexOf(section) + 1)
    .map((name) => locate(outline, name))
    .find(Boolean)
  const at = next?.start ?? outline.length
  const before = outline.slice(0, at).trimEnd()
  return join(before && `${before}\n\n`, written, outline.slice(at))
}

/** A whole outline, as the service writes it. */
export const composeOutline = (sections: OutlineSections) =>
  order.reduce((outline, section) => replaceSection(outline, section, sections[section]), '')

const join = (before: string, written: string, after: string) =>
  before + written + (after.trim() ? `\n\n${after}` : '')
