import type { Endpoint } from './call.ts'
import { imageTask } from './answers/image_task.ts'
import { version } from './answers/version.ts'
import { writingLegacyQuote } from './answers/writing_legacy_quote.ts'

export const coreEndpoints: Record<string, Endpoint> = {
  'image_task.php': imageTask,
  'version.php': version,
  'writing_legacy_quote.php': writingLegacyQuote,
}
