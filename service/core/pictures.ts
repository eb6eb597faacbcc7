import { drawBubble } from '../comics/bubbles.ts'
import { drawShot } from '../comics/drawings.ts'
import { drawLineStyle } from '../comics/frames.ts'
import { drawMap } from '../worlds/maps.ts'
import { drawBanner, drawLandscape, drawPortrait } from './drawings.ts'

const drawFunctions = {
  title: drawTitle,
  portrait: drawPortrait,
  landscape: drawLandscape,
  banner: drawBanner,
  map: drawMap,
  shot: drawShot,
  bubble: drawBubble,
  line: drawLineStyle,
}
type Kind = keyof typeof drawFunctions

/** Returns the path of a picture, such as `picture(600, 800, '青山')`. The service draws it on request. */
export const picture = (width: number, height: number, label: string, kind: Kind = 'title') =>
  `/uploads/drawn/${width}x${height}/${kind}/${encodeURIComponent(label)}.svg`

/** Draws the picture for a path that the function `picture` has returned. Returns null for other paths. */
export function drawPicture(path: string) {
  const [, width, height, kind, label] = /^\/uploads\/drawn\/(\d+)x(\d+)\/(\w+)\/(.+)\.svg$/.exec(path) ?? []
  return label && kind in drawFunctions
    ? drawFunctions[kind as Kind](width, height, decodeURIComponent(label))
    : null
}

/** Draws the text on a coloured background. The text also decides the colour. */
function drawTitle(width: string, height: string, text: string) {
  const hue = [...text].reduce((sum, character) => sum + character.codePointAt(0)! * 47, 0) % 360
  const { length } = [...text]
  const size = length === 1 ? +width / 2 : Math.min(+width / 6, +width / length / 1.2, +height / 3)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
  <defs><linearGradient id="g" x2="0.6" y2="1">
    <stop stop-color="hsl(${hue} 42% 62%)"/><stop offset="1" stop-color="hsl(${(hue + 40) % 360} 46% 34%)"/>
  </linearGradient></defs>
  <rect width="100%" height="100%" fill="url(#g)"/>
  <circle cx="${+width * 0.78}" cy="${+height * 0.2}" r="${+width * 0.11}" fill="#fff" opacity="0.22"/>
  <text x="50%" y="50%" fill="#fff" font-size="${size}" font-family="serif" font-weight="600" text-anchor="middle" dominant-baseline="middle">${escapeText(text)}</text>
</svg>`
}

export const escapeText = (text: string) => text.replace(/[<&]/g, (sign) => (sign === '<' ? '&lt;' : '&amp;'))

/** Reads the width and height of a PNG, JPEG or GIF from its header. Returns null for other files. */
export function pictureSize(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  if (bytes.length < 24) return null
  if (view.getUint32(0) === 0x89504e47) return { width: view.getUint32(16), height: view.getUint32(20) }
  if (view.getUint32(0) === 0x47494638)
    return { width: view.getUint16(6, true), height: view.getUint16(8, true) }
  if (view.getUint16(0) !== 0xffd8) return null
  for (let at = 2; at + 9 < bytes.length; at += 2 + view.getUint16(at + 2)) {
    const marker = bytes[at + 1]
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)
    if (isFrame) return { width: view.getUint16(at + 7), height: view.getUint16(at + 5) }
  }
  return null
}

/** Returns true for PNG, JPEG, GIF and WebP files. Checks the content, since a file name can be wrong. */
export const isPicture = (bytes: Uint8Array) =>
  pictureSize(bytes) !== null || String.fromCharCode(...bytes.subarray(8, 12)) === 'WEBP'

interface Rectangle {
  x: number
  y: number
  width: number
  height: number
}

/**
 * Cuts a rectangle out of a PNG, JPEG or GIF and returns it as SVG. Returns null for other files, or if the rectangle
 * is not valid.
 */
export function cropPicture(bytes: Uint8Array, type: string, part: Rectangle | null) {
  const size = pictureSize(bytes)
  const numbers = part && [part.x, part.y, part.width, part.height].map(Number)
  if (!size || !numbers?.every(Number.isFinite) || numbers[2] <= 0 || numbers[3] <= 0) return null
  const source = `data:${type};base64,${Buffer.from(bytes).toString('base64')}`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${numbers[2]}" height="${numbers[3]}" viewBox="${numbers.join(' ')}">
  <image href="${source}" width="${size.width}" height="${size.height}"/>
</svg>`
}
