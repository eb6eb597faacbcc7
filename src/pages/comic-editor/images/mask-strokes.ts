interface Point {
  x: number
  y: number
}

/** One pull of the brush, in pixels of the picture. */
export interface Stroke {
  width: number
  points: Point[]
}

export function drawStroke(context: CanvasRenderingContext2D, { width, points }: Stroke) {
  const [{ x, y }] = points
  context.lineWidth = width
  context.lineCap = context.lineJoin = 'round'
  context.beginPath()
  context.moveTo(x, y)
  // A line without any length is not drawn, a dot is.
  context.lineTo(x + 0.01, y)
  for (const point of points) context.lineTo(point.x, point.y)
  context.stroke()
}

/** As the service reads it: a PNG as large as the picture, white where it is to be drawn anew. Empty if none can be made. */
export function encodeMask(strokes: Stroke[], { width, height }: { width: number; height: number }): string {
  try {
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const context = canvas.getContext('2d')!
    context.fillRect(0, 0, width, height)
    context.strokeStyle = '#fff'
    strokes.forEach((stroke) => drawStroke(context, stroke))
    const address = canvas.toDataURL('image/png')
    // A canvas too large for the device gives an address without a picture.
    return address.startsWith('data:image/png') ? address : ''
  } catch {
    return ''
  }
}
