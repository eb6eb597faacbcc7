import type { PlotLineKind, PlotLine } from '@/api/records/plot-line'
import { allKinds, lineKinds } from '../plot-lines/line-kinds'

export interface FoundLine {
  kind: PlotLineKind
  line: PlotLine
}

/** Lines in which every word of the search occurs: in their names, their description or the name of their kind. */
export function searchLines(lines: Record<PlotLineKind, PlotLine[]>, text: string): FoundLine[] {
  const terms = text.trim().toLowerCase().split(/\s+/).filter(Boolean)
  if (!terms.length) return []
  return allKinds.flatMap((kind) =>
    lines[kind]
      .filter(({ name, description, character_1_name, faction_name }) => {
        const facts = [name, description, character_1_name, faction_name, lineKinds[kind].label]
        const written = facts.join(' ').toLowerCase()
        return terms.every((term) => written.includes(term))
      })
      .map((line) => ({ kind, line })),
  )
}
