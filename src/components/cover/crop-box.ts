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
const aspectRatio = 3 / 4
const initialWidth = 150
const minWidth = 100

const boxSize = (width: number): Size => ({ width, height: width / aspectRatio })
const maxWidthIn = ({ width, height }: Size) => Math.min(width, height * aspectRatio)
const clamp = (value: number, limit: number) => Math.min(Math.max(value, 0), limit)

const keepInside = (pictureSize: Size, { x, y, width, height }: Box): Box => ({
  x: clamp(x, pictureSize.width - width),
  y: clamp(y, pictureSize.height - height),
  width,
  height,
})

export function scaledSize({ width, height }: Size): Size {
  const scale = Math.min(1, maxPictureWidth / width)
  return { width: width * scale, height: height * scale }
}

/** The selection when the dialog opens. It is in the middle, and smaller than usual if the picture is very small. */
export function initialBox(pictureSize: Size): Box {
  const size = boxSize(Math.min(initialWidth, maxWidthIn(pictureSize)))
  return { x: (pictureSize.width - size.width) / 2, y: (pictureSize.height - size.height) / 2, ...size }
}

export const moveBox = (box: Box, dx: number, dy: number, pictureSize: Size): Box =>
  keepInside(pictureSize, { ...box, x: box.x + dx, y: box.y + dy })

/**
 * Returns the box after the user has dragged a corner by `dx` and `dy`. Returns null if the new box would be too
 * small.
 */
export function resizeBox(
  startBox: Box,
  corner: Corner,
  dx: number,
  dy: number,
  pictureSize: Size,
): Box | null {
  const isLeft = corner.endsWith('l')
  const isTop = corner.startsWith('t')
  const wantedWidth = Math.min(
    startBox.width + (isLeft ? -dx : dx),
    (startBox.height + (isTop ? -dy : dy)) * aspectRatio,
  )
  const maxWidth = maxWidthIn(pictureSize)
  if (wantedWidth < Math.min(minWidth, maxWidth)) return null
  return keepInside(pictureSize, {
    x: startBox.x + (isLeft ? dx : 0),
    y: startBox.y + (isTop ? dy : 0),
    ...boxSize(Math.min(wantedWidth, maxWidth)),
  })
}

/**
 * Returns the box after the user has dragged a corner. The opposite corner stays in place. Only the horizontal
 * movement counts, because the height follows from the width (3:4).
 */
export function resizeAnchoredBox(
  startBox: Box,
  corner: Corner,
  dx: number,
  _: number,
  pictureSize: Size,
): Box {
  const isLeft = corner.endsWith('l')
  const isTop = corner.startsWith('t')
  const right = startBox.x + startBox.width
  const bottom = startBox.y + startBox.height
  const maxSize = {
    width: isLeft ? right : pictureSize.width - startBox.x,
    height: isTop ? bottom : pictureSize.height - startBox.y,
  }
  const wantedWidth = Math.max(startBox.width + (isLeft ? -dx : dx), minWidth)
  const size = boxSize(Math.min(wantedWidth, maxWidthIn(maxSize)))
  return {
    x: isLeft ? right - size.width : startBox.x,
    y: isTop ? bottom - size.height : startBox.y,
    ...size,
  }
}

/**
 * Converts a selection into pixels of the original picture. The user has made the selection on a smaller copy, whose
 * size is `scaledPictureSize`.
 */
export function toPicturePixels(box: Box, scaledPictureSize: Size, pictureSize: Size): Box {
  const scaleX = pictureSize.width / scaledPictureSize.width
  const scaleY = pictureSize.height / scaledPictureSize.height
  return { x: box.x * scaleX, y: box.y * scaleY, width: box.width * scaleX, height: box.height * scaleY }
}
