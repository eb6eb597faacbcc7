import type { Id } from './reply'

export interface MallAddress {
  /** The id of the address, or 0 if the address is not saved yet. */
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
  /**
   * "virtual_style" for clothes or make-up in the character editor, "virtual_gugu" for an adventure (奇遇) on which the
   * user can then send characters, or "physical" for goods that are sent by post.
   */
  goods_type: string
  goods_type_text?: string
  /** A tag that is shown instead of `goods_type_text`. */
  category_tag?: string
  cover_image?: string
  points_cost: number
  /** The number of items that are left. Only physical goods use this field. */
  stock?: number
  /**
   * How often these virtual goods can be bought with points, by all users together. 0 means that there is no limit.
   */
  total_supply?: number
  exchanged_count?: number
  /** The number of times that one user can get these goods. 0 means that there is no limit. */
  per_user_limit?: number
  sold_out?: boolean
  can_exchange?: boolean
  /**
   * What the user gets for the points: clothes or make-up for a character, or an adventure on which characters can be
   * sent. `part_code` says where a character wears the clothes or make-up.
   */
  ref_info?: { name?: string; part_code?: string }
  addresses?: MallAddress[]
}

export interface MallOrder {
  id: Id
  goods_name: string
  /** 3 if the order is completed. */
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

/** The user's current number of points. Many replies of the points mall contain it. */
export interface PointsReply {
  points?: number
}
