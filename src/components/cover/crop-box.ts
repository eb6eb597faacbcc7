export interface Size {
  width: number
  height: number
}
export interface Box extends Size {
  x: number
  y: number
}
export type Corner = 'tl' | 'tr' | 'bl' | 'br'

/**
 * The selection is calculated on a smaller copy of the picture, which is at most this wide. `toPicturePixels`
 * converts the selection into pixels of the original picture.
 */
const maxPictureWidth = 300
const ratio = 3 / 4
const initialWidth = 150
const minWidth = 100

const boxSize = (width: number): Size => ({ width, height: width / ratio })
const maxWidthIn = ({ width, height }: Size) => Math.min(width, height * ratio)
const clamp = (value: number, limit: number) => Math.min(Math.max(value, 0), limit)

const keepInside = (picture: Size, { x, y, width, height }: Box): Box => ({
  x: clamp(x, picture.width - width),
  y: clamp(y, picture.height - height),
  width,
  height,
})

export function scaledSize({ width, height }: Size): Size {
  const scale = Math.min(1, maxPictureWidth / width)
  return { width: width * scale, height: height * scale }
}

/** The selection when the dialog opens. It is in the middle, and smaller than usual if the picture is very small. */
export function initialBox(picture: Size): Box {
  const size = boxSize(Math.min(initialWidth, maxWidthIn(picture)))
  return { x: (picture.width - size.width) / 2, y: (picture.height - size.height) / 2, ...size }
}

export const moveBox = (box: Box, dx: number, dy: number, picture: Size): Box =>
  keepInside(picture, { ...box, x: box.x + dx, y: box.y + dy })

/**
 * Returns the box after the user has dragged a corner by `dx` and `dy`. Returns null if the new box would be too
 * small.
 */
export function resizeBox(from: Box, corner: Corner, dx: number, dy: number, picture: Size): Box | null {
  const isLeft = corner.endsWith('l')
  const isTop = corner.startsWith('t')
  const wanted = Math.min(from.width + (isLeft ? -dx : dx), (from.height + (isTop ? -dy : dy)) * ratio)
  const maxWidth = maxWidthIn(picture)
  if (wanted < Math.min(minWidth, maxWidth)) return null
  return keepInside(picture, {
    x: from.x + (isLeft ? dx : 0),
    y: from.y + (isTop ? dy : 0),
    ...boxSize(Math.min(wanted, maxWidth)),
  })
}

/** Like `resizeBox`, but the opposite corner stays in place, and only the horizontal movement counts. */
export function resizeAnchoredBox(from: Box, corner: Corner, dx: number, _: number, picture: Size): Box {
  const isLeft = corner.endsWith('l')
  const isTop = corner.startsWith('t')
  const right = from.x + from.width
  const bottom = from.y + from.height
  const room = {
    width: isLeft ? right : picture.width - from.x,
    height: isTop ? bottom : picture.height - from.y,
  }
  const wanted = Math.max(from.width + (isLeft ? -dx : dx), minWidth)
  const size = boxSize(Math.min(wanted, maxWidthIn(room)))
  return { x: isLeft ? right - size.width : from.x, y: isTop ? bottom - size.height : from.y, ...size }
}

/** Converts a box within the scaled copy into pixels of the original picture. */
export function toPicturePixels(box: Box, scaled: Size, picture: Size): Box {
  const across = picture.width / scaled.width
  const down = picture.height / scaled.height
  return { x: box.x * across, y: box.y * down, width: box.width * across, height: box.height * down }
}
