import { isSameId } from '@/api/replies'
import type { WritingPost } from '../../records'

/** The two sides of a vote: 1 if the manuscript is praised, -1 if it should be rewritten. */
export type VoteSide = 1 | -1
export const sides: readonly VoteSide[] = [1, -1]
export const sideName = (side: VoteSide) => (side === 1 ? '值得封神' : '建议重写')

/**
 * A gift as the service sends it. `price` is in 啾币 (coins for gifts). A gift also counts as votes: its `points` are
 * added to 值得封神 (praise) if `side` is 1, and to 建议重写 (rewrite) if `side` is -1.
 */
export type Gift = [name: string, side: VoteSide, price: number, points: number, picture: string]

export interface Manuscript extends WritingPost {
  /** The gifts that can be sent to this manuscript, in display order. */
  gift_catalog?: Record<string, Gift>
  gift_points?: { side: number; points: number }[]
}

export const isSamePost = (one: { id: unknown } | undefined, other: { id: unknown } | undefined) =>
  Boolean(one && other) && isSameId(one!.id, other!.id)
