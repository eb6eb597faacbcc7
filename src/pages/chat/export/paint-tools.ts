/** Passed to all functions that draw the exported image. */
export interface PaintTools {
  context: CanvasRenderingContext2D
  pictureAt: (address: string) => HTMLImageElement | undefined
  character: { name: string; avatar: string }
  /** The colour of text outside of the bubbles: the given grey, or black if there is a wallpaper behind it. */
  textColour: (grey: string) => string
}

type Corners = [topLeft: number, topRight: number, bottomRight: number, bottomLeft: number]

/** Creates the path of a rounded rectangle. The caller fills it, or clips with it. */
export function roundRect(
  context: CanvasRenderingContext2D,
  [x, y, width, height]: [number, number, number, number],
  [topLeft, topRight, bottomRight, bottomLeft]: Corners,
) {
  const [right, bottom] = [x + width, y + height]
  context.beginPath()
  context.moveTo(x + topLeft, y)
  context.arcTo(right, y, right, bottom, topRight)
  context.arcTo(right, bottom, x, bottom, bottomRight)
  context.arcTo(x, bottom, x, y, bottomLeft)
  context.arcTo(x, y, right, y, topLeft)
  context.closePath()
}

export const equalCorners = (radius: number): Corners => [radius, radius, radius, radius]

/** Fills the rectangle with the picture and crops what does not fit, like `object-fit: cover`. */
export function drawCropped(
  context: CanvasRenderingContext2D,
  picture: HTMLImageElement,
  [x, y, width, height]: [number, number, number, number],
) {
  const scale = Math.max(width / picture.naturalWidth, height / picture.naturalHeight)
  const [cutWidth, cutHeight] = [width / scale, height / scale]
  const [left, top] = [(picture.naturalWidth - cutWidth) / 2, (picture.naturalHeight - cutHeight) / 2]
  context.drawImage(picture, left, top, cutWidth, cutHeight, x, y, width, height)
}

/** Draws the character's avatar in a circle. Returns false if it could not be loaded. */
export function paintAvatar(
  { context, pictureAt, character }: PaintTools,
  x: number,
  y: number,
  radius: number,
) {
  const picture = pictureAt(character.avatar)
  if (!picture) return false
  context.save()
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.clip()
  // Cuts a square from the top of a tall portrait, because the face is there.
  const squareSize = Math.min(picture.naturalWidth, picture.naturalHeight)
  const left = (picture.naturalWidth - squareSize) / 2
  context.drawImage(picture, left, 0, squareSize, squareSize, x - radius, y - radius, 2 * radius, 2 * radius)
  context.restore()
  return true
}

interface TextStyle {
  font: string
  colour: string
  align?: CanvasTextAlign
  /** A longer text is cut off with an ellipsis. */
  maxWidth?: number
}

/** `y` is the baseline of the text. */
export function drawText(
  { context }: PaintTools,
  text: string,
  x: number,
  y: number,
  { font, colour, align = 'left', maxWidth = Infinity }: TextStyle,
) {
  context.font = `${font} sans-serif`
  context.fillStyle = colour
  context.textAlign = align
  const characters = [...text]
  const visibleText = () => characters.join('') + (characters.length < [...text].length ? '…' : '')
  while (characters.length && context.measureText(visibleText()).width > maxWidth) characters.pop()
  context.fillText(visibleText(), x, y)
}
