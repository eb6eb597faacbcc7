import { bubbleOutline, marginsOf } from '../../src/pages/comic-editor/texts/bubble-outline.ts'
import type { BubbleShape, BubbleTail } from '../../src/pages/comic-editor/texts/text-layer.ts'
import { safeColour } from './frames.ts'
import { pageSize } from './layouts.ts'

export { marginsOf }

/** Speech bubbles and font sizes are measured on a page that is 520 pixels wide, as in the app's editor. */
const scale = 520 / pageSize.width

/**
 * Draws an empty speech bubble. `name` contains its shape, tail, background and line colour, such as
 * `round|bottom-left|#ffffff|#000000`.
 */
export function drawBubble(width: string, height: string, name: string) {
  const [shape, tail, ground, line] = name.split('|')
  const [w, h] = [+width * scale, +height * scale]
  const path = bubbleOutline(shape as BubbleShape, tail as BubbleTail, w, h)
  const colours = `fill="${safeColour(ground, '#ffffff')}" stroke="${safeColour(line, '#000000')}"`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${w} ${h}" preserveAspectRatio="none">
  <path d="${path}" ${colours} stroke-width="3.5" stroke-linejoin="round"/></svg>`
}
