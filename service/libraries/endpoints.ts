import type { Endpoint } from '../core/call.ts'
import { privateLibrary } from './answers/private_library.ts'
import { publicLibrary } from './answers/public_library.ts'

export const libraryEndpoints: Record<string, Endpoint> = {
  'private_library.php': privateLibrary,
  'public_library.php': publicLibrary,
}
