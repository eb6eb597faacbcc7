import { emptyCast, hasCharacters, type Cast } from '@/components/creation/story/cast'
import type { SheetDraft } from '@/composables/useSheetDraft'

export const stepNames = ['章节', '背景', '角色', '情节', '亮点']
export const steps = { chapters: 0, background: 1, cast: 2, plot: 3, highlights: 4, done: 5 }

/** An outline that is being planned. */
export interface OutlinePlan {
  step: number
  /** Empty while the field is. */
  chapterCount: number | ''
  background: string
  cast: Cast
  /** About characters whose form was left open. */
  typed: Record<string, SheetDraft>
  plot: string
  /** The one that a run was to replace, until that has ended well. */
  formerPlot: string
  highlights: string
  /** Characters that the service has taken already, each as it was sent. */
  savedCharacters: string[]
}

export const emptyPlan = (): OutlinePlan => ({
  step: steps.chapters,
  chapterCount: 200,
  background: '',
  cast: emptyCast(),
  typed: {},
  plot: '',
  formerPlot: '',
  highlights: '',
  savedCharacters: [],
})

export const isChapterCount = (count: unknown) =>
  Number.isInteger(count) && +count! >= 10 && +count! <= 10_000

/** Something would be lost with it. */
export const isBegun = ({ cast, background, plot, highlights }: OutlinePlan) =>
  hasCharacters(cast) || [background, plot, highlights].some((text) => text.trim())
