/*
 * Maps the file names in request paths to the objects that answer their actions.
 */
import type { Endpoint } from '../core/call.ts'
import { realnameVerify } from './answers/realname_verify.ts'
import { signCenter } from './answers/sign_center.ts'

export const signingEndpoints: Record<string, Endpoint> = {
  'realname_verify.php': realnameVerify,
  'sign_center.php': signCenter,
}
