/*
 * Draws pictures for comic shots as SVG text. `drawShot` splits the name of a shot, picks a scene
 * from `views` by page, shot and version, and passes it a chooser seeded with the whole name,
 * which settles positions and shapes. Paper and wash colours are seeded with the title alone, so
 * they do not depend on the page or shot. Scenes draw on a grid of 100 by 100 units, which
 * `drawShot` scales to the wanted size before it adds the caption.
 */
import { seededChooser } from '../core/drawings.ts'

const ink = '#2b2a2e'
const papers = ['#f4efe4', '#eeeee8', '#f3ebe3', '#e9edeb'] as const
const washes = ['#b9b3a6', '#a9b0b3', '#bcaea6', '#a5aea6'] as const

/** Returns the path of many thin parallel lines, which look like rain or shade. */
const hatching = (x: number, y: number, count: number, length: number) =>
  Array.from(
    { length: count },
    (_, at) => `M${x + at * 4} ${y + (at % 3) * 3}l${-length / 4} ${length}`,
  ).join('')
/**
 * The fill has to be switched off, because SVG would otherwise fill open paths with black. The
 * width is in scene units: 0.5 becomes 3.84 pixels when the 100 units are stretched over 768
 * pixels.
 */
const lines = (path: string, width = 0.5) =>
  `<path d="${path}" fill="none" stroke="${ink}" stroke-width="${width}" stroke-linecap="round"/>`

/** Draws a small person, seen from behind or from far away. Their feet are at `x`, `y`. */
const figure = (x: number, y: number, size: number) =>
  `<g transform="translate(${x} ${y}) scale(${size})" fill="${ink}"><circle cx="0" cy="-21" r="3.2"/><path d="M-2.6 -17H2.6L6 0H-6Z"/><path d="M-3.4 -22Q0 -28 3.4 -22L2.6 -15H-2.6Z"/></g>`

/**
 * These paths fit the head in the third scene, which spans 32 to 70 across and 26 to 76 down. If
 * that head moves, they have to move with it.
 */
const hairs = [
  'M29 60C22 22 42 14 54 16S82 28 72 66C72 46 66 38 54 36S36 42 29 60Z',
  'M27 92C20 36 34 14 51 14S84 36 74 92L68 62C68 44 62 36 46 34C38 42 34 56 33 66Z',
  'M30 54C26 26 42 18 50 18S74 26 70 54C66 42 60 34 50 34S34 42 30 54ZM42 17A8 7 0 0 1 58 17Z',
]

type Choose = ReturnType<typeof seededChooser>

/** The scenes that a picture can show. Wide and tall pictures show only the middle part of a scene. */
const views: ((choose: Choose, wash: string) => string)[] = [
  (choose, wash) => `
    <circle cx="${choose([36, 50, 63])}" cy="36" r="7" fill="none" stroke="${ink}" stroke-width="0.5"/>
    <path d="M0 62L22 40L36 54L52 34L70 56L84 46L100 60V100H0Z" fill="${wash}" opacity="0.6"/>
    <path d="M0 64C30 58 60 70 100 60V100H0Z" fill="${wash}"/>
    ${lines('M8 72H40M52 76H88M20 82H58M30 68H44')}
    <path d="M${choose([34, 44, 50])} 66h22l-4 5h-14z" fill="${ink}"/>${figure(choose([47, 54, 60]), 67, 0.42)}`,
  (choose, wash) => `
    <path d="M0 30H100V100H0Z" fill="${wash}" opacity="0.35"/>
    <path d="M36 100V${choose([30, 34])}H64V100Z" fill="#fff" opacity="0.75"/>
    ${lines('M36 100V32H64V100M50 32V100M36 48H64M36 64H64', 0.8)}
    ${figure(choose([42, 50, 57]), 82, choose([1.1, 1.4]))}
    ${lines(hatching(4, 24, 7, 60) + hatching(72, 24, 7, 60), 0.3)}`,
  (choose, wash) => {
    // Chosen once, because both pupils and the nose must follow the same direction: 2 puts the
    // pupils at 44 and 62 and the tip of the nose at 51.
    const gaze = choose([-2, 0, 2])
    return `
    <rect width="100" height="100" fill="${wash}" opacity="0.5"/>
    <path d="M14 100C18 84 38 82 51 82S84 84 88 100Z" fill="${ink}"/>
    <path d="M44 70H58V86H44Z" fill="#fff"/>
    <path d="M32 46C32 32 42 26 51 26S70 32 70 46C70 64 60 76 51 76S32 64 32 46Z" fill="#fff" stroke="${ink}" stroke-width="0.6"/>
    ${lines(`M38 46Q42 43 46 46M56 46Q60 43 64 46M51 52L${50 + gaze / 2} 59H52M46 66Q51 ${choose([64, 68])} 56 66M37 41L46 40M56 40L65 41`, 0.8)}
    <circle cx="${42 + gaze}" cy="47.6" r="1.5" fill="${ink}"/><circle cx="${60 + gaze}" cy="47.6" r="1.5" fill="${ink}"/>
    <path d="${choose(hairs)}" fill="${ink}"/>`
  },
  (choose, wash) => `
    <path d="M0 58L50 50L100 58V100H0Z" fill="${wash}" opacity="0.7"/>
    <path d="M0 22L34 40V62L0 72ZM100 22L66 40V62L100 72Z" fill="${ink}" opacity="0.82"/>
    ${lines('M0 20L38 40M100 20L62 40M6 34V44M14 38V48M94 34V44M86 38V48', 0.9)}
    ${figure(choose([46, 50]), 72, 0.8)}${figure(choose([57, 60]), 66, 0.5)}
    ${lines(hatching(22, 18, 15, 16), 0.3)}`,
  (choose, wash) => `
    <circle cx="52" cy="44" r="34" fill="#fff" opacity="0.8"/>
    <path d="M0 78H100V100H0Z" fill="${ink}"/>
    <path d="M44 ${choose([40, 44])}H60L63 70H41Z" fill="#fff" stroke="${ink}" stroke-width="0.9"/>
    <path d="M52 66C46 60 50 55 52 49C55 55 58 60 52 66Z" fill="${wash}" stroke="${ink}" stroke-width="0.5"/>
    ${lines('M44 40L52 30L60 40M52 30V22M38 70H66V78H38Z', 0.9)}
    ${lines('M18 44H10M86 44H94M28 22L22 16M76 22L82 16M27 66L20 71M77 66L84 71', 0.5)}`,
  (choose, wash) => `
    <path d="M0 40C24 34 60 46 100 36V100H0Z" fill="${wash}" opacity="0.6"/>
    ${lines('M0 52C30 46 60 58 100 50M0 62C34 56 64 68 100 60M0 74C30 68 70 80 100 72', 0.5)}
    <path d="M12 100C10 70 20 58 ${choose([30, 34])} 56S52 70 50 100Z" fill="${ink}"/><circle cx="32" cy="46" r="11" fill="${ink}"/>
    ${figure(choose([64, 68]), 62, choose([0.8, 1]))}`,
]

/**
 * Draws the image of a shot (a picture of a comic). `name` contains the title, page, shot and version, such as
 * `归舟|1|2|3`. All but the title are written on the image, so that testers can tell images apart.
 */
export function drawShot(width: string, height: string, name: string) {
  // The title must not contain `|`, which would shift the other parts. For page 1, shot 2 and
  // version 3, the index below is (4 + 2 + 9) % 6 = 3, the fourth scene. A part that is not a
  // number gives NaN, and so the first scene.
  const [title, page, shot, version] = name.split('|')
  const choose = seededChooser(name)
  // Shots that follow each other show different scenes.
  const view = views[(Number(page) * 4 + Number(shot) + Number(version) * 3) % views.length] ?? views[0]
  // Serves as both font size and margin of the caption: a width of 768 gives 23, and narrow
  // pictures keep 13.
  const size = Math.max(13, Math.round(+width / 34))
  // The inner SVG covers the whole area and cuts off the rest: at 768 by 672, the scene is 768
  // pixels high and loses 48 at the top and at the bottom. The caption stays outside it so that it
  // is never cut off with the scene.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
  <rect width="100%" height="100%" fill="${seededChooser(title)(papers)}"/>
  <svg width="${width}" height="${height}" viewBox="0 0 100 100" preserveAspectRatio="xMidYMid slice">${view(choose, seededChooser(title)(washes))}</svg>
  <text x="${size}" y="${+height - size}" font-family="Noto Sans CJK SC, sans-serif" font-size="${size}" fill="${ink}" stroke="#fff" stroke-width="${size / 4}" paint-order="stroke">第${page}页 镜头${shot} · ${version}</text>
</svg>`
}
