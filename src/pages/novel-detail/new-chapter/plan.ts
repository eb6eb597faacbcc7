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
export const steps = { lines: 0, cast: 1, foreshadows: 2, wish: 3, outline: 4, confirm: 5 }

/** A chapter that is being prepared. */
export interface ChapterPlan {
  step: number
  /** In the order in which they were chosen. */
  lineIds: Id[]
  /** Lines that the service recommends: paid for, so they stay until the author has decided. */
  recommendations: PlotLineRecommendation[]
  /** Until the author changes it, those whom the last chapter has named for this one. */
  characterIds: string[] | null
  allowAddCharacters: boolean
  allowRemoveCharacters: boolean
  foreshadowIds: Id[]
  autoSelectForeshadows: boolean
  wish: string
  words: number | string
  title: string
  outline: string
  /** The chapter was sent, and nobody has said what came of it. */
  unanswered: PendingCreation | null
}

export const emptyPlan = (): ChapterPlan => ({
  step: steps.lines,
  lineIds: [],
  recommendations: [],
  characterIds: null,
  allowAddCharacters: true,
  allowRemoveCharacters: true,
  foreshadowIds: [],
  autoSelectForeshadows: false,
  wish: '',
  words: 2500,
  title: '',
  outline: '',
  unanswered: null,
})

/** Something would be lost with it. */
export const isBegun = ({ lineIds, recommendations, wish, outline, unanswered }: ChapterPlan) =>
  lineIds.length > 0 ||
  recommendations.length > 0 ||
  unanswered !== null ||
  [wish, outline].some((text) => text.trim())

export const toggled = <T extends Id>(ids: readonly T[], id: T): T[] =>
  includesId(ids, id) ? ids.filter((other) => !isSameId(other, id)) : [...ids, id]
