import type { Endpoint } from '../core/call.ts'
import { analyzeWallpaper } from './answers/analyze_wallpaper.ts'
import { characterCreator } from './answers/character_creator.ts'
import { chat } from './answers/chat.ts'
import { guguPlay } from './answers/gugu_play.ts'
import { moments } from './answers/moments.ts'

export const characterEndpoints: Record<string, Endpoint> = {
  'analyze_wallpaper.php': analyzeWallpaper,
  'character_creator.php': characterCreator,
  'chat.php': chat,
  'gugu_play.php': guguPlay,
  'moments.php': moments,
}
