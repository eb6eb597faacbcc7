import type { PlotLineKind } from '@/api/records/plot-line'

/** The kinds of plot lines, in the order in which they are shown. */
export const lineKindInfo: Record<PlotLineKind, { label: string; color: string }> = {
  main: { label: '主线', color: '#ff6b35' },
  branch: { label: '支线', color: '#4caf50' },
  romance: { label: '感情线', color: '#ff9800' },
  faction: { label: '势力线', color: '#9c27b0' },
}
export const allKinds = Object.keys(lineKindInfo) as PlotLineKind[]
/** Users can add plot lines of these kinds. The main plot line is not among them, because a novel has only one. */
export const addableKinds = allKinds.slice(1)
