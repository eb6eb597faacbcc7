import type { CharacterIntel, ForeshadowIntel, IntelParts, PlotLineIntel } from '@/api/records/chapter-intel'
import type { NovelChapter } from '@/api/records/novel'
import { parseList, parseRecord, recordOrEmpty } from '@/api/replies'

const partNames = ['character_result', 'foreshadow_result', 'plot_line_result', 'timeline_result'] as const

/**
 * Returns those fields of a reply that contain what AI has found in the chapter, such as new characters. Their values
 * stay unchanged, so that a save can send them back to the service.
 */
export function pickIntel(record: Record<string, unknown> | null | undefined): IntelParts {
  const parts = partNames.flatMap((name) => {
    const part = record?.[name]
    return part && typeof part === 'object' ? [[name, part]] : []
  })
  return Object.fromEntries(parts)
}

/** What AI has found in a chapter, as the 情报 window shows it. */
export interface ParsedIntel {
  characters: CharacterIntel
  foreshadows: ForeshadowIntel
  plotLines: PlotLineIntel
}

/**
 * Returns one part of the intel (what AI has found in the chapter), such as the changes of the characters. Some lists
 * in it are sent as JSON text, and are parsed here.
 */
const readPart = (part: unknown): object =>
  Object.fromEntries(
    Object.entries(recordOrEmpty(part)).map(([name, value]) => [name, parseList(value) ?? value]),
  )

export const parseIntel = (record: Record<string, any> | null): ParsedIntel => ({
  characters: readPart(record?.character_result),
  foreshadows: readPart(record?.foreshadow_result),
  plotLines: readPart(record?.plot_line_result),
})

/**
 * Reads a part of the intel that the service has stored as JSON text or as an object. Returns null if nothing is
 * stored.
 */
function readStoredPart(value: unknown): object | null {
  if (!value || value === '[]' || value === '{}') return null
  return parseRecord(value) ? readPart(value) : {}
}

export function parseStoredIntel(chapter: NovelChapter): ParsedIntel | null {
  const parts = [chapter.final_characters_data, chapter.foreshadow_result, chapter.plot_line_result].map(
    readStoredPart,
  )
  if (parts.every((part) => part === null)) return null
  const [characters, foreshadows, plotLines] = parts.map((part) => part ?? {})
  return { characters: characters!, foreshadows: foreshadows!, plotLines: plotLines! }
}

const isNonEmptyList = (list: unknown) => Array.isArray(list) && list.length > 0

export const hasIntelData = ({ characters, foreshadows, plotLines }: ParsedIntel) =>
  [
    characters.added_characters,
    characters.removed_characters,
    characters.character_status_changes,
    characters.relationship_changes,
    characters.next_chapter_required,
    foreshadows.new,
    foreshadows.resolved,
    foreshadows.progressed,
    foreshadows.mentioned,
    plotLines.new_lines,
    plotLines.user_events,
    plotLines.other_events,
    plotLines.progress,
  ].some(isNonEmptyList)
