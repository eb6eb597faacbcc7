import { seededChooser, svgImage } from '../core/drawings.ts'

const places = `
  听雨楼|楼里不收诊金，只收一场雨的故事。
  北渡口|最后一班船在三更离岸，船上从不点名。
  沉钟湾|退潮时能听见钟声，没有人找到过那口钟。
  鹿鸣关|关门朝东开，向西走的人都要留下名字。
  白盐滩|盐工们赤脚走路，说这样才记得住海的脾气。
  旧王城|城墙还在，王座上长了一棵石榴树。
  落灯镇|家家门前留一盏灯，照的不是自己的路。
  青铜林|树叶是薄铜片，起风时像千军过境。
  归舟岛|地图上没有它，迷路的船却总能靠岸。
  无风岭|纸鸢到了这里会直直坠下，信使都绕着走。
  千灯市|每月十五开市，天亮以前买卖都作数。
  霜降谷|谷里只有一个季节，老人说它在等人。
  断桥驿|桥断了六十年，驿丞仍按时点卯。
  回声崖|喊出去的话，隔一夜才会回来。
  琥珀矿|矿工从石头里挖出过一封没有拆的信。
  候鸟台|`
  .trim()
  .split('\n')
  .map((line) => line.trim().split('|') as [name: string, desc: string])

/** The five colours of a map, in this order: sea; shallow water; land; coastlines and mountains; names of places. */
const mapColours = [
  ['#cfe0e4', '#dfeaea', '#f2ead6', '#cdbf9c', '#5b5140'],
  ['#d9dfd3', '#e6eadf', '#f4efdf', '#b9c4a4', '#4c5344'],
  ['#d5dbe6', '#e3e7ee', '#f0ebe4', '#c1b8b0', '#4b4a55'],
  ['#e4dccb', '#ece6d9', '#f7f1e2', '#cbb795', '#5d4b37'],
] as const

const [width, height] = [1365, 1024]
/** The islands of every map: x and y of the centre, and the size. The first island is the largest. */
const islands = [
  [690, 505, 230],
  [215, 235, 160],
  [1150, 225, 160],
  [205, 790, 160],
  [1165, 800, 160],
] as const
/**
 * The positions of places on an island, relative to its centre. The distances leave room for the names of the places.
 */
const placeOffsets = [
  [-120, -70],
  [95, -95],
  [-60, 55],
  [120, 70],
] as const

/**
 * Returns the places on a world's map. They depend only on the world's id, so that a draft has the same places after
 * it is published.
 */
function placesOf(world: string) {
  const choose = seededChooser(world)
  const first = choose(places.map((_, index) => index))
  return islands.flatMap((land, at) =>
    placeOffsets.slice(at && 1).map((spot, index) => {
      const [name, desc] = places[(first + at * 3 + index) % places.length]
      const [x, y] = [0, 1].map((axis) => land[axis] + spot[axis] * (land[2] / 210) + choose([-12, 0, 10]))
      return { name, desc, x, y }
    }),
  )
}

export const markersOf = (world: string) =>
  placesOf(world).map(({ name, desc, x, y }) => ({
    name,
    desc,
    x_pct: (x / width) * 100,
    y_pct: (y / height) * 100,
    w_pct: 7,
    h_pct: 4,
  }))

/** Returns the SVG path of an uneven coastline around a point. */
function coast([x, y]: readonly number[], size: number, reach: number[]) {
  const points = reach.map((part, index) => {
    const angle = (index / reach.length) * 2 * Math.PI
    return [x + Math.cos(angle) * size * 1.25 * part, y + Math.sin(angle) * size * 0.9 * part]
  })
  const middle = (index: number) => {
    const [one, next] = [points[index % points.length], points[(index + 1) % points.length]]
    return `${Math.round((one[0] + next[0]) / 2)} ${Math.round((one[1] + next[1]) / 2)}`
  }
  const curves = points.map((_, index) => {
    const [x, y] = points[(index + 1) % points.length]
    return `Q${Math.round(x)} ${Math.round(y)} ${middle(index + 1)}`
  })
  return `M${middle(0)}${curves.join('')}Z`
}

/**
 * Draws a map. `drawing` is the id of a world, or the id with a number: `1001·2` is the same world as `1001` with
 * other colours and coasts.
 */
export function drawMap(pictureWidth: string, pictureHeight: string, drawing: string) {
  const [world] = drawing.split('·')
  const choose = seededChooser(`${drawing}#`)
  const [sea, shallows, land, high, ink] = choose(mapColours)
  const coasts = islands.map((land) => {
    const reach = Array.from({ length: 14 }, () => choose([0.82, 0.94, 1, 1.08, 1.2]))
    return { shallows: coast(land, land[2] + 22, reach), shore: coast(land, land[2], reach) }
  })
  const hills = islands.flatMap(([x, y, size]) =>
    Array.from({ length: Math.round(size / 45) }, (_, index) => {
      const [left, top] = [x - size / 2 + index * 34, y - 8 + choose([-10, 0, 8])]
      return `M${left} ${top}l16 -24l16 24`
    }),
  )
  const names = placesOf(world).map(
    ({ name, x, y }) => `<text x="${x}" y="${y + 9}">${name}</text><circle cx="${x}" cy="${y - 24}" r="4"/>`,
  )
  return svgImage(
    pictureWidth,
    pictureHeight,
    `0 0 ${width} ${height}`,
    `<rect width="${width}" height="${height}" fill="${sea}"/>
    ${coasts.map(({ shallows: path }) => `<path d="${path}" fill="${shallows}"/>`).join('')}
    ${coasts.map(({ shore }) => `<path d="${shore}" fill="${land}" stroke="${high}" stroke-width="3"/>`).join('')}
    <path d="${hills.join('')}" fill="none" stroke="${high}" stroke-width="4" stroke-linejoin="round"/>
    <g fill="${ink}" font-family="Noto Serif CJK SC, serif" font-weight="600" font-size="27" text-anchor="middle">${names.join('')}</g>`,
  )
}
