import { BUILT_IN_ORIGIN } from '@/api/origin'
import { resolveCoverUrl } from '@/shell/asset-url'
import { formatRelativeTime } from '@/shell/formatters'

/** The app's own picture stands in for one that is missing. */
export const articleMediaUrl = (path?: string) => resolveCoverUrl(path, BUILT_IN_ORIGIN) || '/logo.png'

/** A time that cannot be read still shows its day. */
export const articleTimeLabel = (text?: string | null) =>
  formatRelativeTime(text) || (text ?? '').slice(0, 10)
