import { api } from '@/api'
import { dataOf } from '@/api/replies'
import { resolveAssetUrl } from '@/shell/asset-url'
import { averageColour, type Rgb } from '@/view-modules/picture-colour'
import { defaultTheme, deriveChatTheme, type ChatTheme } from './theme'

const side = 64

/** The colours that suit a picture: as the service knows them, else as they are seen. */
export async function findTheme(address: string): Promise<ChatTheme> {
  if (!address) return defaultTheme
  const reply = await api.analyzeWallpaper({ image_url: address }).catch(() => null)
  const { r, g, b, brightness } = dataOf(reply)
  if ((r ?? '') !== '') {
    const known: Rgb = [Number(r), Number(g), Number(b)]
    return deriveChatTheme(known, (brightness ?? '') === '' ? undefined : Number(brightness))
  }
  const seen = await averageColour(resolveAssetUrl(address), { side })
  return seen ? deriveChatTheme(seen) : defaultTheme
}
