export interface Size {
  width: number
  height: number
}
export interface Box extends Size {
  x: number
  y: number
}
export type Corner = 'tl' | 'tr' | 'bl' | 'br'

/** Boxes are measured in the units of a picture that is at most so wide. */
const widest = 300
const ratio = 3 / 4
const firstWidth = 150
const smallestWidth = 100

const ofWidth = (width: number): Size => ({ width, height: width / ratio })
const widestIn = ({ width, height }: Size) => Math.min(width, height * ratio)
const within = (value: number, limit: number) => Math.min(Math.max(value, 0), limit)

const placeIn = (picture: Size, { x, y, width, height }: Box): Box => ({
  x: within(x, picture.width - width),
  y: within(y, picture.height - height),
  width,
  height,
})

export function measuredSize({ width, height }: Size): Size {
  const scale = Math.min(1, widest / width)
  return { width: width * scale, height: height * scale }
}

/** In the middle; as large as the picture allows where it is too small for the usual one. */
export function firstBox(picture: Size): Box {
  const size = ofWidth(Math.min(firstWidth, widestIn(picture)))
  return { x: (picture.width - size.width) / 2, y: (picture.height - size.height) / 2, ...size }
}

export const moveBox = (box: Box, dx: number, dy: number, picture: Size): Box =>
  placeIn(picture, { ...box, x: box.x + dx, y: box.y + dy })

/** The box after a corner was dragged from where it stood; null when it would become too small. */
export function resizeBox(from: Box, corner: Corner, dx: number, dy: number, picture: Size): Box | null {
  const isLeft = corner.endsWith('l')
  const isTop = corner.startsWith('t')
  const wanted = Math.min(from.width + (isLeft ? -dx : dx), (from.height + (isTop ? -dy : dy)) * ratio)
  const most = widestIn(picture)
  if (wanted < Math.min(smallestWidth, most)) return null
  return placeIn(picture, {
    x: from.x + (isLeft ? dx : 0),
    y: from.y + (isTop ? dy : 0),
    ...ofWidth(Math.min(wanted, most)),
  })
}

/** The same with the opposite corner held in its place. The way across decides. */
export function stretchBox(from: Box, corner: Corner, dx: number, _: number, picture: Size): Box {
  const isLeft = corner.endsWith('l')
  const isTop = corner.startsWith('t')
  const right = from.x + from.width
  const bottom = from.y + from.height
  const room = {
    width: isLeft ? right : picture.width - from.x,
    height: isTop ? bottom : picture.height - from.y,
  }
  const wanted = Math.max(from.width + (isLeft ? -dx : dx), smallestWidth)
  const size = ofWidth(Math.min(wanted, widestIn(room)))
  return { x: isLeft ? right - size.width : from.x, y: isTop ? bottom - size.height : from.y, ...size }
}

/** The same part of the picture in its own pixels. */
export function inPixels(box: Box, measured: Size, picture: Size): Box {
  const across = picture.width / measured.width
  const down = picture.height / measured.height
  return { x: box.x * across, y: box.y * down, width: box.width * across, height: box.height * down }
}
