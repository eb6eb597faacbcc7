interface Point {
  x: number
  y: number
}

/** One stroke of the brush. Its width and points are in pixels of the picture, not of the screen. */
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
  // A canvas draws no line of length 0. The tiny line makes a single tap visible as a dot.
  context.lineTo(x + 0.01, y)
  for (const point of points) context.lineTo(point.x, point.y)
  context.stroke()
}

/**
 * Returns the mask for the service: a PNG as large as the picture, white where the picture should be redrawn. Returns
 * an empty text if the device cannot create it.
 */
export function encodeMask(strokes: Stroke[], { width, height }: { width: number; height: number }): string {
  try {
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const context = canvas.getContext('2d')!
    context.fillRect(0, 0, width, height)
    context.strokeStyle = '#fff'
    strokes.forEach((stroke) => drawStroke(context, stroke))
    const dataUrl = canvas.toDataURL('image/png')
    // If the canvas is too large for the device, `toDataURL` returns a URL without an image.
    return dataUrl.startsWith('data:image/png') ? dataUrl : ''
  } catch {
    return ''
  }
}
