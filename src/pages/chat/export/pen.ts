/** What everything on the page is drawn with. */
export interface Pen {
  context: CanvasRenderingContext2D
  /** Undefined for a picture that is missing. */
  pictureAt: (address: string) => HTMLImageElement | undefined
  character: { name: string; avatar: string }
  /** The colour of words that stand on the page itself: a wallpaper lets none of the quiet ones be read. */
  onPage: (quiet: string) => string
}

type Corners = [topLeft: number, topRight: number, bottomRight: number, bottomLeft: number]

/** Traces a box with round corners. */
export function roundRect(
  context: CanvasRenderingContext2D,
  [x, y, width, height]: [number, number, number, number],
  [topLeft, topRight, bottomRight, bottomLeft]: Corners,
) {
  const [right, foot] = [x + width, y + height]
  context.beginPath()
  context.moveTo(x + topLeft, y)
  context.arcTo(right, y, right, foot, topRight)
  context.arcTo(right, foot, x, foot, bottomRight)
  context.arcTo(x, foot, x, y, bottomLeft)
  context.arcTo(x, y, right, y, topLeft)
  context.closePath()
}

export const allRound = (radius: number): Corners => [radius, radius, radius, radius]

/** Fills the box with the middle of the picture. */
export function coverBox(
  context: CanvasRenderingContext2D,
  picture: HTMLImageElement,
  [x, y, width, height]: [number, number, number, number],
) {
  const scale = Math.max(width / picture.naturalWidth, height / picture.naturalHeight)
  const [cutWidth, cutHeight] = [width / scale, height / scale]
  const [left, above] = [(picture.naturalWidth - cutWidth) / 2, (picture.naturalHeight - cutHeight) / 2]
  context.drawImage(picture, left, above, cutWidth, cutHeight, x, y, width, height)
}

/** The picture in a circle; false where it is missing. */
export function paintFace({ context, pictureAt, character }: Pen, x: number, y: number, radius: number) {
  const picture = pictureAt(character.avatar)
  if (!picture) return false
  context.save()
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.clip()
  // Faces stand in the upper part of a tall picture.
  const side = Math.min(picture.naturalWidth, picture.naturalHeight)
  const left = (picture.naturalWidth - side) / 2
  context.drawImage(picture, left, 0, side, side, x - radius, y - radius, 2 * radius, 2 * radius)
  context.restore()
  return true
}

interface Words {
  font: string
  colour: string
  align?: CanvasTextAlign
  /** What is longer ends in an ellipsis. */
  widest?: number
}

export function write(
  { context }: Pen,
  text: string,
  x: number,
  y: number,
  { font, colour, align = 'left', widest = Infinity }: Words,
) {
  context.font = `${font} sans-serif`
  context.fillStyle = colour
  context.textAlign = align
  const characters = [...text]
  const shown = () => characters.join('') + (characters.length < [...text].length ? '…' : '')
  while (characters.length && context.measureText(shown()).width > widest) characters.pop()
  context.fillText(shown(), x, y)
}
