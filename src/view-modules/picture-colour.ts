import { loadImage } from './load-image'

/** Red, green and blue, each from 0 to 255. */
export type Rgb = readonly [red: number, green: number, blue: number]

/** The hue is in degrees, saturation and lightness go from 0 to 1. */
export interface Hsl {
  hue: number
  saturation: number
  lightness: number
}

export function toHsl([red, green, blue]: Rgb): Hsl {
  const [r, g, b] = [red / 255, green / 255, blue / 255]
  const max = Math.max(r, g, b)
  const range = max - Math.min(r, g, b)
  const lightness = max - range / 2
  if (!range) return { hue: 0, saturation: 0, lightness }
  const sixth = max === r ? ((g - b) / range + 6) % 6 : max === g ? (b - r) / range + 2 : (r - g) / range + 4
  return { hue: sixth * 60, saturation: range / (1 - Math.abs(2 * lightness - 1)), lightness }
}

/** Returns numbers that are not rounded. */
export function toRgb({ hue, saturation, lightness }: Hsl): Rgb {
  const reach = saturation * Math.min(lightness, 1 - lightness)
  const channel = (offset: number) => {
    const place = (offset + hue / 30) % 12
    return 255 * (lightness - reach * Math.max(-1, Math.min(place - 3, 9 - place, 1)))
  }
  return [channel(0), channel(8), channel(4)]
}

interface SampleOptions {
  /** The picture is scaled down to a square with this many pixels on each side, and then its colours are read. */
  side: number
  /**
   * The first column of the scaled-down picture whose colours are read. The columns to the left of it are ignored.
   */
  firstColumn?: number
  signal?: AbortSignal
}

/** Returns the average colour of a picture, not rounded, or undefined if the picture cannot be loaded. */
export async function averageColour(
  url: string,
  { side, firstColumn = 0, signal }: SampleOptions,
): Promise<Rgb | undefined> {
  const picture = await loadImage(url, signal)
  if (!picture) return undefined
  const canvas = Object.assign(document.createElement('canvas'), { width: side, height: side })
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.drawImage(picture, 0, 0, side, side)
  const { data } = context.getImageData(firstColumn, 0, side - firstColumn, side)
  const mean = (channel: number) => {
    let sum = 0
    for (let at = channel; at < data.length; at += 4) sum += data[at]!
    return sum / (data.length / 4)
  }
  return [mean(0), mean(1), mean(2)]
}
