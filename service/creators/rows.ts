import type {
  CreatorAchievement,
  CreatorRecord,
  CreatorReward,
} from '../../src/api/records/creator-center.ts'
import type { MallAddress, MallGoods, MallOrder } from '../../src/api/records/points-mall.ts'

export interface CreatorRow {
  /** All experience that was ever collected. It decides the creator's level. */
  exp: number
  points: number
  realname_status: number
  bank_card_last4: string
  /** Royalties that can be withdrawn, in yuan. The three fields below are in yuan, too. */
  income: number
  frozen: number
  earned: number
  pending: number
}

export interface LevelRow {
  level: number
  level_name: string
  min_exp: number
  rewards: (CreatorReward & { key: string })[]
}

export type HistoryKind = 'level' | 'exp' | 'points' | 'income' | 'withdraw'
export type HistoryRow = CreatorRecord & { id: number; user_id: number; kind: HistoryKind }

export type AchievementRow = CreatorAchievement & { id: number; user_id: number }

export type GoodsRow = MallGoods & { id: number; /** The character style that is sold. */ style_id?: number }
export type MallOrderRow = MallOrder & { id: number; user_id: number; goods_id: number }
export type AddressRow = MallAddress & { id: number; user_id: number }
