import type { Endpoint } from '../core/call.ts'
import { writingCommunity } from './answers/writing_community.ts'

export const communityEndpoints: Record<string, Endpoint> = {
  'writing_community.php': writingCommunity,
}
