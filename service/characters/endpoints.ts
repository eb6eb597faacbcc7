import type { Endpoint } from '../core/call.ts'
import { characterCreator } from './answers/character_creator.ts'
import { chat } from './answers/chat.ts'
import { moments } from './answers/moments.ts'

export const characterEndpoints: Record<string, Endpoint> = {
  'character_creator.php': characterCreator,
  'chat.php': chat,
  'moments.php': moments,
}
