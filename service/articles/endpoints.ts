import type { Endpoint } from '../core/call.ts'
import { announcements } from './answers/announcements.ts'
import { articles } from './answers/articles.ts'
import { banners } from './answers/banners.ts'
import { creator } from './answers/creator.ts'

export const articleEndpoints: Record<string, Endpoint> = {
  'announcements.php': announcements,
  'articles.php': articles,
  'banners.php': banners,
  'creator.php': creator,
}
