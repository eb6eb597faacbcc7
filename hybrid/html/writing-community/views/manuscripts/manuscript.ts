import { isSameId } from '@/api/replies'
import type { WritingPost } from '../../records'

/** 1 says that a manuscript is ready, -1 that it has to be written anew. */
export type Side = 1 | -1
export const sides: readonly Side[] = [1, -1]
export const sideName = (side: Side) => (side === 1 ? '值得封神' : '建议重写')

/** Name, side, price in 啾币, points and picture. */
export type Gift = [name: string, side: Side, price: number, points: number, picture: string]

export interface Manuscript extends WritingPost {
  /** In the order of the shelf. */
  gift_catalog?: Record<string, Gift>
  gift_points?: { side: number; points: number }[]
}

export const isSame = (one: { id: unknown } | undefined, other: { id: unknown } | undefined) =>
  Boolean(one && other) && isSameId(one!.id, other!.id)
