import type { OcCharacter } from '@/api/records/oc-character'
import { resolveAssetUrl } from '@/shell/asset-url'
import { averageColour, type Rgb } from '@/view-modules/picture-colour'

export const DEFAULT_PORTRAIT_TONE: Rgb = [255, 245, 232]

const longestWait = 4000
/** By the address of the picture. */
const known = new Map<string, Rgb>()

export const lighten = (colour: Rgb): Rgb => {
  const [red, green, blue] = colour.map((channel) => {
    const whole = Math.round(channel)
    return Math.round(whole + (255 - whole) * 0.55)
  })
  return [red!, green!, blue!]
}

/** The colour of a portrait beside the face, made lighter. One that cannot be read in time has the default one. */
export async function samplePortraitTone(character: Partial<OcCharacter> = {}): Promise<Rgb> {
  const { portrait_thumb_url, portrait_url, avatar } = character
  const url = resolveAssetUrl(portrait_thumb_url || portrait_url || avatar)
  const before = known.get(url)
  if (before || !url) return before ?? DEFAULT_PORTRAIT_TONE

  const waiting = new AbortController()
  const timer = setTimeout(() => waiting.abort(), longestWait)
  const seen = await averageColour(url, { side: 60, firstColumn: 30, signal: waiting.signal }).catch(
    () => undefined,
  )
  clearTimeout(timer)
  if (!seen) return DEFAULT_PORTRAIT_TONE
  const tone = lighten(seen)
  known.set(url, tone)
  return tone
}
