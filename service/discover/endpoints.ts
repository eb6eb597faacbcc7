import type { Endpoint } from '../core/call.ts'
import { discover } from './answers/discover.ts'
import { recommendation } from './answers/recommendation.ts'

export const discoverEndpoints: Record<string, Endpoint> = {
  'discover.php': discover,
  'recommendation.php': recommendation,
}
