import type { Id } from './reply'

export interface MallAddress {
  /** 0 until it is saved. */
  id: Id
  receiver: string
  phone: string
  province: string
  city: string
  district: string
  /** Street and house number. */
  detail: string
  is_default: 0 | 1
}

export interface MallGoods {
  id: Id
  name: string
  description?: string
  /** "virtual_style", "virtual_gugu" or "physical". */
  goods_type: string
  goods_type_text?: string
  /** Shown in place of the type. */
  category_tag?: string
  cover_image?: string
  points_cost: number
  /** Of physical goods. */
  stock?: number
  /** Of virtual goods; 0 is unlimited. */
  total_supply?: number
  exchanged_count?: number
  /** 0 is unlimited. */
  per_user_limit?: number
  sold_out?: boolean
  can_exchange?: boolean
  /** What of the app it brings, and for which part of a character. */
  ref_info?: { name?: string; part_code?: string }
  addresses?: MallAddress[]
}

export interface MallOrder {
  id: Id
  goods_name: string
  /** 3 is finished. */
  status: number
  status_text?: string
  order_no: string
  points_cost: number
  created_at?: string
  created_at_text?: string
  address?: Partial<MallAddress> | null
  express_company?: string
  express_no?: string
}

/** Many replies tell how many points there are. */
export interface PointsReply {
  points?: number
}
