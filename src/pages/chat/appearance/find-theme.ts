import { api } from '@/api'
import { replyData } from '@/api/replies'
import { resolveAssetUrl } from '@/shell/asset-url'
import { averageColour, type Rgb } from '@/view-modules/picture-colour'
import { defaultTheme, deriveChatTheme, type ChatTheme } from './theme'

/** The image is scaled down to this width and height to find its average colour. */
const sampleSize = 64

/**
 * Finds the theme for an image. If the service does not know its average colour, the app calculates it. If that fails,
 * too, the chat gets the default theme: it opens only once it has one.
 */
export async function findTheme(address: string): Promise<ChatTheme> {
  if (!address) return defaultTheme
  const reply = await api.analyzeWallpaper({ image_url: address }).catch(() => null)
  const { r, g, b, brightness } = replyData(reply)
  if ((r ?? '') !== '') {
    const average: Rgb = [Number(r), Number(g), Number(b)]
    return deriveChatTheme(average, (brightness ?? '') === '' ? undefined : Number(brightness))
  }
  const calculated = await averageColour(resolveAssetUrl(address), { side: sampleSize }).catch(
    () => undefined,
  )
  return calculated ? deriveChatTheme(calculated) : defaultTheme
}
