/*
 * Maps the PHP file names of the creator endpoints to the answers behind them.
 */
import type { Endpoint } from '../core/call.ts'
import { creatorCenter } from './answers/creator_center.ts'
import { pointsMall } from './answers/points_mall.ts'

export const creatorEndpoints: Record<string, Endpoint> = {
  'creator_center.php': creatorCenter,
  'points_mall.php': pointsMall,
}
