/*
 * Assembles the part of the store that belongs to creators and the points mall. Creators and
 * claimed level rewards are keyed by user id, whereas orders and addresses are tables by row id,
 * and the levels are an array in rising order. Each call runs the seed functions again.
 */
import type { StyleRow } from '../characters/rows.ts'
import type { Table } from '../core/rows.ts'
import { daysAgo } from '../core/times.ts'
import type { AddressRow, MallOrderRow } from './rows.ts'
import { seedAchievements } from './seed/achievements.ts'
import { seedCreators } from './seed/creators.ts'
import { seedGoods } from './seed/goods.ts'
import { seedHistories } from './seed/histories.ts'
import { seedClaimedRewards, seedLevels } from './seed/levels.ts'

/**
 * The styles have to exist first, because part of the mall goods is derived from them. Order 1
 * repeats the name and the price of goods 2, so it has to be kept in step with the numbering in
 * `seedGoods`.
 */
export const creatorTables = ({ styles }: { styles: Table<StyleRow> }) => ({
  creators: seedCreators(),
  creatorLevels: seedLevels(),
  claimedLevelRewards: seedClaimedRewards(),
  achievements: seedAchievements(),
  creatorHistories: seedHistories(),
  /**
   * Tables and columns that are missing in the service's database. Usually there are none. Tests add some to check
   * that the app tells the user about them.
   */
  creatorGaps: { tables: [] as string[], columns: [] as string[] },
  mallGoods: seedGoods(styles),
  mallOrders: {
    1: {
      id: 1,
      user_id: 1,
      goods_id: 2,
      goods_name: '长夜渡明信片',
      status: 3,
      status_text: '已完成',
      order_no: 'JF202611020001',
      points_cost: 5,
      created_at: daysAgo(52),
      address: {
        receiver: '沈听澜',
        phone: '13800000000',
        province: '浙江省',
        city: '杭州市',
        district: '西湖区',
        detail: '渡口路18号',
      },
      express_company: '顺丰速运',
      express_no: 'SF1440981127',
    },
  } as Table<MallOrderRow>,
  mallAddresses: {} as Table<AddressRow>,
})
