/** The service stores an outline as one text. Each of its three sections begins with a header, in this order. */
const headers = {
  background: '故事背景设定：',
  plot: '故事主要情节：',
  highlights: '亮点&简介：',
} as const

export type OutlineSection = keyof typeof headers
type OutlineSections = Record<OutlineSection, string>

const sectionOrder = Object.keys(headers) as OutlineSection[]

interface SectionPosition {
  headerStart: number
  textStart: number
  textEnd: number
}

/**
 * Finds a section by its header, which must be the last text on its line. The section ends before the next header of
 * `headers`. A blank line must precede that header, unless the section is empty.
 */
function findSection(outline: string, section: OutlineSection): SectionPosition | null {
  const header = headers[section]
  const found = new RegExp(`${header}(?=\\s*(?:\\n|$))`).exec(outline)
  if (!found) return null
  const textStart = found.index + header.length
  const laterHeaders = sectionOrder.slice(sectionOrder.indexOf(section) + 1).map((name) => headers[name])
  if (!laterHeaders.length) return { headerStart: found.index, textStart, textEnd: outline.length }
  const next = new RegExp(`^\\s*(?=${laterHeaders.join('|')})|\\n\\n(?=${laterHeaders.join('|')})`).exec(
    outline.slice(textStart),
  )
  return {
    headerStart: found.index,
    textStart,
    textEnd: next ? textStart + next.index + next[0].length : outline.length,
  }
}

export const parseOutline = (outline: string): OutlineSections => ({
  background: readSection(outline, 'background'),
  plot: readSection(outline, 'plot'),
  highlights: readSection(outline, 'highlights'),
})

function readSection(outline: string, section: OutlineSection) {
  const position = findSection(outline, section)
  return position ? outline.slice(position.textStart, position.textEnd).trim() : ''
}

/**
 * Replaces the text of one section, or adds the section if it is missing. All other text stays, even if it belongs to
 * no section.
 */
export function replaceSection(outline: string, section: OutlineSection, text: string) {
  const newSection = `${headers[section]}\n${text}`
  const position = findSection(outline, section)
  if (position)
    return join(outline.slice(0, position.headerStart), newSection, outline.slice(position.textEnd))
  const next = sectionOrder
    .slice(sectionOrder.indexOf(section) + 1)
    .map((name) => findSection(outline, name))
    .find(Boolean)
  const insertIndex = next?.headerStart ?? outline.length
  const before = outline.slice(0, insertIndex).trimEnd()
  return join(before && `${before}\n\n`, newSection, outline.slice(insertIndex))
}

/** Builds the text of a whole outline, in the format that the service uses. */
export const composeOutline = (sections: OutlineSections) =>
  sectionOrder.reduce((outline, section) => replaceSection(outline, section, sections[section]), '')

const join = (before: string, written: string, after: string) =>
  before + written + (after.trim() ? `\n\n${after}` : '')
