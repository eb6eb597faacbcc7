import { openFullPage, shortestOfThree, swing } from './comic.mjs'
import { steer } from './measure.mjs'

const shapes = ['round', 'oval', 'rect', 'explosion', 'zigzag', 'thought', 'shout']
const layers = Array.from({ length: 20 }, (_, at) => ({
  id: at + 1,
  layer_type: 'bubble',
  layer_name: '气泡',
  content: `第${at + 1}句：船还没靠岸，雨已经停了`,
  shape_json: { type: shapes[at % shapes.length], arrow: 'bottom-left' },
  position_json: { top: 4 + Math.floor(at / 4) * 18, left: 2 + (at % 4) * 24, width: 22, height: 12 },
  z_index: 10 + at,
}))

/**
 * Returns the longest time between two screen updates, in milliseconds, while one of twenty speech bubbles is dragged
 * across a page of ten pictures.
 */
export async function measureBubbleDrag(bench) {
  const page = await openFullPage(bench, layers)
  const answer = (action, data) =>
    steer(bench.app, 'next', { file: 'comic_editor.php', action, times: 3, body: { code: 200, data } })
  await answer('save_layer', {})
  await answer('list_layers', { layers })
  const bubble = page.getByRole('button', { name: layers[9].content })
  let moved = 0
  const frame = await shortestOfThree(page, async () => {
    const { x, y, width, height } = await bubble.boundingBox()
    const [middle, top] = [x + width / 2, y + height / 2]
    await swing(page, (offset) => [{ x: middle + offset * 80, y: top + offset * 120 }])
    moved = Math.abs((await bubble.boundingBox()).y - y)
  })
  if (moved < 20) throw new Error('the bubble stayed where it was')
  await page.context().close()
  return frame
}

/**
 * Returns the longest time between two screen updates, in milliseconds, while the user changes the thickness of the
 * lines around the ten pictures of a page.
 */
export async function measureLineThickness(bench) {
  const page = await openFullPage(bench, layers)
  await page.getByRole('button', { name: '边框', exact: true }).click()
  await page.getByRole('button', { name: '外边框', exact: true }).click()
  const slider = page.getByRole('slider').first()
  await slider.hover()
  const frame = await shortestOfThree(page, async () => {
    const { x, y, width, height } = await slider.boundingBox()
    await swing(page, (offset) => [{ x: x + width / 2 + Math.abs(offset) * 250, y: y + height / 2 }])
  })
  if (await page.getByText('粗细（2px）').isVisible()) throw new Error('the lines stayed as they were')
  await page.context().close()
  return frame
}
