import type { PlotLineRecommendation } from '@/api/records/plot-line'
import type { Id } from '@/api/records/reply'
import { includesId, isSameId } from '@/api/replies'
import type { PendingCreation } from '@/composables/send-once'

export const stepNames = ['线索', '角色', '伏笔', '剧情', '大纲', '确认']
export const stepTitles = [
  '第一步：选择线索',
  '第二步：配置角色',
  '第三步：配置伏笔',
  '第四步：期望剧情',
  '第五步：生成章节大纲',
  '最后一步：确认并创建',
]
export const stepNumbers = { plotLines: 0, cast: 1, foreshadows: 2, wish: 3, outline: 4, confirm: 5 }

/** The user's input in the wizard for a new chapter. It is stored on the device until the chapter is created. */
export interface ChapterPlan {
  step: number
  /** The plot lines that the chapter continues, in the order in which the user chose them. */
  lineIds: Id[]
  /**
   * The plot lines that the AI recommends. They cost credits, so they are kept until the user chooses one or
   * declines.
   */
  recommendations: PlotLineRecommendation[]
  /**
   * The characters that the user has chosen for the chapter. Null means the default: the characters that must appear
   * according to the previous chapter.
   */
  characterIds: string[] | null
  /**
   * The characters that had to appear when the user last changed `characterIds`. If the previous chapter now asks for
   * others, they are chosen, too.
   */
  knownRequiredIds: string[]
  /** Whether AI may bring new characters into the story. */
  allowAddCharacters: boolean
  /** Whether AI may let characters leave the story. */
  allowRemoveCharacters: boolean
  foreshadowIds: Id[]
  autoSelectForeshadows: boolean
  /** The plot that the user expects of the chapter (期望剧情). */
  wish: string
  /** The number of words that the new chapter should have. */
  words: number | string
  title: string
  outline: string
  /**
   * Whether the step 大纲 shows the fields for title and outline. It does so once AI has written an outline, even if
   * the user deletes both texts to write their own.
   */
  hasOutlineFields: boolean
  /**
   * The request that creates the chapter, while its reply is missing. Before a retry, the app uses it to check
   * whether the chapter exists.
   */
  unanswered: PendingCreation | null
}

export const emptyPlan = (): ChapterPlan => ({
  step: stepNumbers.plotLines,
  lineIds: [],
  recommendations: [],
  characterIds: null,
  knownRequiredIds: [],
  allowAddCharacters: true,
  allowRemoveCharacters: true,
  foreshadowIds: [],
  autoSelectForeshadows: false,
  wish: '',
  words: 2500,
  title: '',
  outline: '',
  hasOutlineFields: false,
  unanswered: null,
})

/** Whether the user would lose anything if the plan were deleted. */
export const hasContent = ({ lineIds, recommendations, wish, outline, unanswered }: ChapterPlan) =>
  lineIds.length > 0 ||
  recommendations.length > 0 ||
  unanswered !== null ||
  [wish, outline].some((text) => text.trim())

export const toggleId = <T extends Id>(ids: readonly T[], id: T): T[] =>
  includesId(ids, id) ? ids.filter((other) => !isSameId(other, id)) : [...ids, id]
