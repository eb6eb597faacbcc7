import type { OcCharacter } from '@/api/records/oc-character'
import { resolveAssetUrl } from '@/shell/asset-url'
import { averageColour, type Rgb } from '@/view-modules/picture-colour'

export const DEFAULT_PORTRAIT_TONE: Rgb = [255, 245, 232]

const maxWaitMs = 4000
/** The colours that `samplePortraitTone` has calculated so far, by the URL of the portrait. */
const coloursByUrl = new Map<string, Rgb>()

export const lighten = (colour: Rgb): Rgb => {
  const [red, green, blue] = colour.map((channel) => {
    const whole = Math.round(channel)
    return Math.round(whole + (255 - whole) * 0.55)
  })
  return [red!, green!, blue!]
}

const averageRightHalf = (url: string, signal: AbortSignal) =>
  averageColour(url, { side: 60, firstColumn: 30, signal })

/**
 * Returns the average colour of the right half of a portrait, made lighter. If the image does not load in time, the
 * default colour is used.
 */
export async function samplePortraitTone(character: Partial<OcCharacter> = {}): Promise<Rgb> {
  const { portrait_thumb_url, portrait_url, avatar } = character
  const url = resolveAssetUrl(portrait_thumb_url || portrait_url || avatar)
  const cachedColour = coloursByUrl.get(url)
  if (cachedColour || !url) return cachedColour ?? DEFAULT_PORTRAIT_TONE

  const timeout = new AbortController()
  const timer = setTimeout(() => timeout.abort(), maxWaitMs)
  const average = await averageRightHalf(url, timeout.signal).catch(() => undefined)
  clearTimeout(timer)
  if (!average) return DEFAULT_PORTRAIT_TONE
  const lightColour = lighten(average)
  coloursByUrl.set(url, lightColour)
  return lightColour
}
