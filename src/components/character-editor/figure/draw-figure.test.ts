import { expect, test } from 'vitest'
import { isJoint, MANNEQUIN_BONES, type Bone } from '../model/bones'
import { defaultSliderValues, FACE_SLIDERS, type SliderValues } from '../model/sliders'
import { drawFigure } from './draw-figure'

const restPose = [...MANNEQUIN_BONES]

interface Stroke {
  color: string
  width: number
  /** The canvas calls that created the path, such as "moveTo lineTo". */
  path: string
}

/**
 * Draws the figure and returns its lines and texts. `chain` is the number of thick lines. They lead from the selected
 * bone to a hand, a foot or the head.
 */
function draw(selectedId?: string, bones: Bone[] = restPose, params: SliderValues = defaultSliderValues()) {
  const strokes: Stroke[] = []
  const texts: string[] = []
  let path: string[] = []
  const style: Record<string, any> = {
    beginPath: () => (path = []),
    stroke: () => strokes.push({ color: style.strokeStyle, width: style.lineWidth, path: path.join(' ') }),
    fillText: (text: string) => texts.push(text),
  }
  const context = new Proxy(style, { get: (_, name: string) => style[name] ?? (() => void path.push(name)) })
  const options = { width: 390, height: 440, bones, params, selectedId, isJoint }
  drawFigure(context as CanvasRenderingContext2D, options)
  return { strokes, texts, chain: strokes.filter(({ width }) => width === 3).length }
}

test.each([
  ['no bone is selected, none is highlighted', undefined, 0, []],
  [
    'the left shoulder is selected, the five bones that move with it are highlighted, too',
    'shoulder_L',
    5,
    ['左肩'],
  ],
  [
    'the upper body is selected, the two bones that move with it are highlighted, too',
    'upper_body',
    2,
    ['上躯干'],
  ],
  [
    'the right hand is selected, no other bone is highlighted, because none moves with it',
    'hand_R',
    0,
    ['右手'],
  ],
])('when the user edits the pose of a character and %s', (_, id, count, names) => {
  const { chain, texts } = draw(id)
  expect(chain).toBe(count)
  expect(texts).toEqual(names)
})

test('the figure is still drawn if a faulty pose links its bones in a circle', () => {
  const circle = restPose.map((bone) => (bone.id === 'shoulder_L' ? { ...bone, parent: 'hand_L' } : bone))
  expect(draw('elbow_L', circle).chain).toBe(6)
})

test.each([
  ['no muscles if the slider 腹肌 is almost at its minimum', 5, 0],
  ['four rows of muscles as soon as the slider 腹肌 is high enough to show any', 6, 4],
  ['five rows of muscles if the slider 腹肌 is in the middle', 50, 5],
  ['six rows of muscles if the slider 腹肌 is at its maximum', 100, 6],
])('the belly of a character has %s', (_, abDefinition, rows) => {
  const bends = (abDefinition: number) => {
    const params = defaultSliderValues()
    const upper_body = { ...params.upper_body, abDefinition }
    const { strokes } = draw(undefined, restPose, { ...params, upper_body })
    return strokes.filter(({ path }) => path === 'moveTo quadraticCurveTo').length
  }
  expect(bends(abDefinition) - bends(0)).toBe(2 * rows)
})

test('the face stays symmetrical when all its sliders are at their maximum', () => {
  const points: [x: number, y: number][] = []
  const lines = ['moveTo', 'lineTo', 'quadraticCurveTo', 'bezierCurveTo']
  const note = (...coordinates: number[]) =>
    coordinates.forEach((x, index) => index % 2 || points.push([x, coordinates[index + 1]!]))
  const context = new Proxy({} as any, { get: (_, name: string) => (lines.includes(name) ? note : () => {}) })
  const head = Object.fromEntries(FACE_SLIDERS.map(({ key, max }) => [key, max]))
  drawFigure(context, { width: 390, height: 440, bones: restPose.slice(0, 1), params: { head } })
  const side = (sign: number) =>
    points
      .filter(([x]) => x * sign > 0)
      .map(([x, y]) => `${(x * sign).toFixed(3)} ${y.toFixed(3)}`)
      .sort()
  expect(side(1).length).toBeGreaterThan(20)
  expect(side(1)).toEqual(side(-1))
})
