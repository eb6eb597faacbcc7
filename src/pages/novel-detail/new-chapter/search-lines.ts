import type { PlotLineKind, PlotLine } from '@/api/records/plot-line'
import { allKinds, lineKindInfo } from '../plot-lines/line-kinds'

export interface FoundLine {
  kind: PlotLineKind
  line: PlotLine
}

/**
 * Returns the plot lines that contain every word of the search text. The label of their kind, such as 支线, is searched
 * too.
 */
export function searchLines(lines: Record<PlotLineKind, PlotLine[]>, text: string): FoundLine[] {
  const terms = text.trim().toLowerCase().split(/\s+/).filter(Boolean)
  if (!terms.length) return []
  return allKinds.flatMap((kind) =>
    lines[kind]
      .filter(({ name, description, character_1_name, faction_name }) => {
        const searchedTexts = [name, description, character_1_name, faction_name, lineKindInfo[kind].label]
        const joinedText = searchedTexts.join(' ').toLowerCase()
        return terms.every((term) => joinedText.includes(term))
      })
      .map((line) => ({ kind, line })),
  )
}
