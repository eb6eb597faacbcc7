import type { Endpoint } from '../core/call.ts'
import { coCreateAgreement } from './answers/co_create_agreement.ts'
import { worldview } from './answers/worldview.ts'

export const worldEndpoints: Record<string, Endpoint> = {
  'co_create_agreement.php': coCreateAgreement,
  'worldview.php': worldview,
}
