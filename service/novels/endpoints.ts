import type { Endpoint } from '../core/call.ts'
import { chapter } from './answers/chapter.ts'
import { chapterHistoryApi } from './answers/chapter_history_api.ts'
import { character } from './answers/character.ts'
import { foreshadow } from './answers/foreshadow.ts'
import { generateCover } from './answers/generate_cover.ts'
import { novel } from './answers/novel.ts'
import { plotLines } from './answers/plot_lines.ts'
import { shortStoryHistoryApi } from './answers/short_story_history_api.ts'
import { template } from './answers/template.ts'
import { timeline } from './answers/timeline.ts'
import { volumes } from './answers/volumes.ts'

export const novelEndpoints: Record<string, Endpoint> = {
  'chapter.php': chapter,
  'chapter_history_api.php': chapterHistoryApi,
  'character.php': character,
  'foreshadow.php': foreshadow,
  'generate_cover.php': generateCover,
  'novel.php': novel,
  'plot_lines.php': plotLines,
  'short_story_history_api.php': shortStoryHistoryApi,
  'template.php': template,
  'timeline.php': timeline,
  'volumes.php': volumes,
}
