/*
 * Generates sample history for the creator centre. Each entry of `rowsAt` pairs a number of rows
 * with a function that makes the row at an index, where index 0 is the latest and higher indexes
 * lie further back. `seedHistories` reverses each list and then numbers all lists in one go, so
 * ids rise with time within a kind, but not across kinds.
 */
import { tableOf } from '../../core/rows.ts'
import { daysAgo, hoursAgo } from '../../core/times.ts'
import { yuan } from '../../money/yuan.ts'
import type { HistoryKind, HistoryRow } from '../rows.ts'

const experienceChanges: [name: string, remark: string, delta: number][] = [
  ['发布章节', '《长夜渡》', 20],
  ['发布角色', '顾临舟', 30],
  ['成就奖励', '落笔成文', 10],
  ['发布故事', '雨夜访客', 40],
]
const pointChanges: [name: string, remark: string, delta: number][] = [
  ['角色被使用', '青梧使用了顾临舟', 3],
  ['角色被使用', '老周讲故事使用了沈渡', 3],
  ['积分商城兑换', '渡口灯笼', -20],
  ['成就奖励', '夜读三十卷', 30],
]
/**
 * Names of levels 2 to 4, while the rows count backwards. Index 0 is the rise from 3 to 4 and
 * takes `levels[2]`, index 2 is the rise from 1 to 2 and takes `levels[0]`.
 */
const levels = ['灯下试笔', '听雨成章', '渡口执笔']

/**
 * Among the income rows, indexes 3, 11 and 19 are refunds of -3.5, and the others run from 2.4 to
 * 6.4.
 */
const rowsAt: Record<HistoryKind, [count: number, rowAt: (index: number) => Partial<HistoryRow>]> = {
  level: [
    3,
    (index) => ({
      level_before: 3 - index,
      level_after: 4 - index,
      level_name: levels[2 - index],
      remark: '经验达到要求',
      created_at: daysAgo(20 + index * 60),
    }),
  ],
  exp: [
    45,
    (index) => {
      // The remainder repeats the four samples in turn, so index 4 is the first one again, 116
      // hours further back.
      const [change_name, remark, change_value] = experienceChanges[index % experienceChanges.length]
      return { change_name, remark, change_value, created_at: hoursAgo(index * 29 + 2) }
    },
  ],
  points: [
    52,
    (index) => {
      // The 52 rows are 13 rounds of the four samples and add up to 13 * 16 = 208 points. The
      // balance of 1280 that user 1 starts with can't be recomputed from them.
      const [change_name, remark, delta] = pointChanges[index % pointChanges.length]
      return { change_name, remark, delta, created_at: hoursAgo(index * 23 + 1) }
    },
  ],
  income: [
    24,
    (index) => ({
      change_name: index % 8 === 3 ? '退款扣回' : '漫画章节解锁',
      remark: `《渡口》第${(index % 12) + 1}话`,
      delta: index % 8 === 3 ? -3.5 : 2.4 + (index % 5),
      created_at: hoursAgo(index * 31 + 4),
    }),
  ],
  withdraw: [
    2,
    (index) => ({
      amount: yuan(120 + index * 40),
      status_text: '已打款',
      period: index ? '' : '2026年11月',
      created_at: daysAgo(25 + index * 31),
    }),
  ],
}

/**
 * Creates the rows of the history lists in the creator centre, all for user 1. The rows of each list, such as the
 * income, are sorted from the oldest to the latest.
 */
export const seedHistories = () =>
  tableOf(
    Object.entries(rowsAt)
      .flatMap(([kind, [count, rowAt]]) =>
        Array.from({ length: count }, (_, index) => ({
          kind: kind as HistoryKind,
          ...rowAt(index),
        })).reverse(),
      )
      .map((row, index): HistoryRow => ({ ...row, id: index + 1, user_id: 1 })),
  )
