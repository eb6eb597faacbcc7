import { safeColour } from './frames.ts'

/** What the tail takes of each side, in percent of the box. */
const margins: Record<string, [top: number, right: number, bottom: number, left: number]> = {
  'bottom-left': [2.7, 2.1, 20.8, 16.3],
  bottom: [2.7, 2.5, 20.8, 2.5],
  'bottom-right': [2.7, 16.3, 20.8, 2.1],
  'top-left': [20.8, 2.1, 2.7, 16.3],
  top: [20.8, 2.5, 2.7, 2.5],
  'top-right': [20.8, 16.3, 2.7, 2.1],
  left: [3.3, 2.1, 3.3, 16.3],
  right: [3.3, 16.3, 3.3, 2.1],
}
export const marginsOf = (arrow = '') => margins[arrow] ?? margins['bottom-left']

/** Points around a middle, every second one further in. */
function spikes(count: number, depth: number, [x, y, rx, ry]: number[]) {
  const points = Array.from({ length: count * 2 }, (_, index) => {
    const angle = (index * Math.PI) / count
    const reach = index % 2 ? 1 - depth : 1
    return `${(x + rx * reach * Math.cos(angle)).toFixed(1)} ${(y + ry * reach * Math.sin(angle)).toFixed(1)}`
  })
  return `<path d="M${points.join('L')}Z"/>`
}

/** `round|bottom-left|#ffffff|#000000`: an empty bubble of that shape, its tail, its ground and its line. */
export function drawBubble(width: string, height: string, name: string) {
  const [shape, arrow, ground, line] = name.split('|')
  const [top, right, bottom, left] = marginsOf(arrow)
  const [w, h] = [100 - left - right, 100 - top - bottom]
  const [x, y] = [left + w / 2, top + h / 2]
  const box = (radius: number) => `<rect x="${left}" y="${top}" width="${w}" height="${h}" rx="${radius}"/>`
  const round = [x, y, w / 2, h / 2]
  const bodies: Record<string, string> = {
    round: box(12),
    rect: box(0),
    oval: `<ellipse cx="${x}" cy="${y}" rx="${w / 2}" ry="${h / 2}"/>`,
    thought: spikes(11, 0.07, round),
    explosion: spikes(12, 0.22, round),
    zigzag: spikes(22, 0.1, round),
    shout: spikes(16, 0.3, round),
  }
  const tip = [
    arrow.includes('left') ? 1 : arrow.includes('right') ? 99 : x,
    arrow.includes('top') ? 1 : arrow.includes('bottom') ? 99 : y,
  ]
  const across = ['left', 'right'].includes(arrow) ? [0, 7] : [7, 0]
  const tail = `<path d="M${x - across[0]} ${y - across[1]}L${tip.join(' ')}L${x + across[0]} ${y + across[1]}Z"/>`
  const colours = `fill="${safeColour(ground, '#ffffff')}" stroke="${safeColour(line, '#000000')}"`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 100 100" preserveAspectRatio="none">
  <g ${colours} stroke-width="1.6" stroke-linejoin="round">${tail}${bodies[shape] ?? bodies.round}</g>
  <g ${colours.replace(/stroke=.*/, '')}>${tail}</g></svg>`
}
