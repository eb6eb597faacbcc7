import type { Endpoint } from '../core/call.ts'
import { creationCenter } from './answers/creation_center.ts'

export const hubEndpoints: Record<string, Endpoint> = {
  'creation_center.php': creationCenter,
}
