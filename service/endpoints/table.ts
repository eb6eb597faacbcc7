import type { Endpoint } from '../call.ts'
import { articles } from './articles.ts'
import { index } from './index.ts'
import { version } from './version.ts'

/** Every endpoint file that the service answers, by its name in the address. */
export const endpoints: Record<string, Endpoint> = {
  'articles.php': articles,
  'index.php': index,
  'version.php': version,
}
