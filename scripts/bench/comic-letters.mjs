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

/** Milliseconds of the longest frame while a bubble among twenty is dragged over ten pictures, on a slow phone. */
export async function draggedBubble(bench) {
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
    await swing(page, (way) => [{ x: middle + way * 80, y: top + way * 120 }])
    moved = Math.abs((await bubble.boundingBox()).y - y)
  })
  if (moved < 20) throw new Error('the bubble stayed where it was')
  await page.context().close()
  return frame
}

/** The same while the lines around and between the pictures grow thicker and thinner. */
export async function thickerFrame(bench) {
  const page = await openFullPage(bench, layers)
  await page.getByRole('button', { name: '边框', exact: true }).click()
  await page.getByRole('button', { name: '外边框', exact: true }).click()
  const slider = page.getByRole('slider').first()
  await slider.hover()
  const frame = await shortestOfThree(page, async () => {
    const { x, y, width, height } = await slider.boundingBox()
    await swing(page, (way) => [{ x: x + width / 2 + Math.abs(way) * 250, y: y + height / 2 }])
  })
  if (await page.getByText('粗细（2px）').isVisible()) throw new Error('the lines stayed as they were')
  await page.context().close()
  return frame
}
