import { emptyCast, hasCharacters, type PlannedCast } from '@/components/creation/story/cast'
import type { SheetDraft } from '@/composables/useSheetDraft'

export const stepNames = ['章节', '背景', '角色', '情节', '亮点']
export const stepNumbers = { chapters: 0, background: 1, cast: 2, plot: 3, highlights: 4, done: 5 }

/**
 * The user's input in the outline wizard, and the texts of the AI. It is stored on the device until the outline is
 * saved.
 */
export interface OutlinePlan {
  step: number
  chapterCount: number | ''
  background: string
  cast: PlannedCast
  /** What the user has typed into the forms of characters and not saved yet, by character. */
  typed: Record<string, SheetDraft>
  plot: string
  /** The plot before the AI began to write a new one. It is restored if the AI fails. */
  formerPlot: string
  highlights: string
  /**
   * The characters that the service has already saved, as JSON. They are saved before the outline: if saving the
   * outline fails, a retry does not send them again.
   */
  savedCharacters: string[]
}

export const emptyPlan = (): OutlinePlan => ({
  step: stepNumbers.chapters,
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

/** Whether the user would lose anything if the plan were deleted. */
export const hasContent = ({ cast, typed, background, plot, highlights }: OutlinePlan) =>
  hasCharacters(cast) ||
  Object.keys(typed).length > 0 ||
  [background, plot, highlights].some((text) => text.trim())
