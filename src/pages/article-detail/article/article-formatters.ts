import { LIVE_SERVICE_ORIGIN } from '@/api/origin'
import { servicePictureUrl } from '@/shell/asset-url'
import { formatRelativeTime } from '@/shell/formatters'

/** Returns the full address of a cover or an avatar, or the app's logo if there is none. */
export const articleMediaUrl = (path?: string) => servicePictureUrl(path, LIVE_SERVICE_ORIGIN) || '/logo.png'

/**
 * Returns a text such as 3小时前. If the time cannot be parsed, its first ten characters are shown, which are the date.
 */
export const articleTimeLabel = (text?: string | null) =>
  formatRelativeTime(text) || (text ?? '').slice(0, 10)
