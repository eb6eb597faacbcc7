/**
 * Returns a function that picks one of several choices. The picks look random, but the same `name` always leads to
 * the same picks.
 */
export function seededChooser(name: string) {
  let state = 7
  const next = (value: number) => {
    state = Math.imul(state ^ value, 0x9e3779b1)
    state ^= state >>> 15
    return state >>> 0
  }
  for (const character of name) next(character.codePointAt(0)!)
  return <T>(choices: readonly T[]): T => choices[next(choices.length) % choices.length]
}

export const svgImage = (width: string, height: string, box: string, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${box}" preserveAspectRatio="xMidYMid slice">${content}</svg>`

const walls = ['#c9b59a', '#9fb8a8', '#a9b7cc', '#d9b8b0', '#b9aecb', '#c5c1a4', '#9cb4b8', '#cfc6bd']
const clothes = ['#3f4a5c', '#e9efe6', '#7a4a3c', '#6d6a63', '#4d6b5f', '#8b5f74', '#35394a', '#c08a5a']
const hairs = ['#1f1b18', '#1f1b18', '#2a2420', '#3a2d26', '#3a2d26', '#55504c', '#6b4a35', '#b9b3ab']
const skins = ['#f1d9c4', '#ecceb4', '#dcb594']

/** SVG paths of hairstyles: first the hair behind the shoulders, then the hair over the forehead. */
const hairStyles = [
  ['', 'M28 62C22 24 40 18 52 18S80 26 72 64C70 46 64 38 52 38S32 44 28 62Z'],
  [
    'M26 104C14 40 30 16 50 16S86 40 74 104Z',
    'M29 56C26 28 40 20 50 20S74 28 71 56C66 44 60 36 44 34C40 42 34 46 29 56Z',
  ],
  ['M40 18A10 10 0 1 1 60 18Z', 'M29 54C27 26 42 19 50 19S73 26 71 54C66 40 58 36 50 36S34 40 29 54Z'],
  [
    'M24 80C16 34 34 14 50 14S84 34 76 80C70 88 30 88 24 80Z',
    'M30 48C28 28 40 22 50 22S72 28 70 48C60 40 40 40 30 48Z',
  ],
  ['', 'M30 50C24 22 44 16 54 18S76 30 71 50C69 42 66 38 62 36C50 40 38 38 34 36C32 40 31 44 30 50Z'],
] as const

/**
 * Draws a portrait. The name decides what the person looks like. Pictures that are at least 600 pixels high show more
 * of the body and the background.
 */
export function drawPortrait(width: string, height: string, name: string) {
  const choose = seededChooser(name)
  const [wall, dress, hair, skin] = [walls, clothes, hairs, skins].map((colours) => choose(colours))
  const [behind, brow] = choose(hairStyles)
  return svgImage(
    width,
    height,
    Number(height) < 600 ? '0 0 100 120' : '-28 -26 156 208',
    `<rect x="-60" y="-60" width="220" height="260" fill="${wall}"/>
    <circle cx="${choose([18, 50, 78, 84])}" cy="${choose([18, 24, 34])}" r="30" fill="#fff" opacity="0.13"/>
    <path d="${behind}" fill="${hair}"/>
    <path d="M10 200L14 120C16 88 36 80 50 80S84 88 86 120L90 200Z" fill="${dress}"/>
    <path d="M43 68H57V80A7 6 0 0 1 43 80Z" fill="${skin}" opacity="0.85"/>
    <ellipse cx="50" cy="52" rx="19" ry="23" fill="${skin}"/>
    <path d="${brow}" fill="${hair}"/>`,
  )
}

/** Colours for different times of day: the sky above, the sky at the horizon, distant hills, near hills. */
const landscapeColours = [
  ['#5f9fc4', '#cfe3ea', '#3d6f93', '#234a66'],
  ['#8fc1b5', '#e3efe3', '#4f8577', '#2b5148'],
  ['#f3a26d', '#f9dcb8', '#b56a4c', '#6d3a2e'],
  ['#6b4a7a', '#d9a6b8', '#553a66', '#2f2140'],
  ['#26345a', '#6a7fb0', '#33456f', '#1c2745'],
  ['#c9b98f', '#f1e7cc', '#9a8558', '#5f5138'],
  ['#8d9aa8', '#dfe4e6', '#6a7783', '#3d464f'],
  ['#c77f74', '#f0cdb9', '#8c4f52', '#4e2c38'],
] as const
const ridges = [
  'M0 78L18 58L34 74L56 46L78 72L100 56V120H0Z',
  'M0 70L26 44L44 66L62 54L84 76L100 66V120H0Z',
  'M0 82C18 62 34 62 50 72S82 52 100 66V120H0Z',
  'M0 74H22V56H30V50H38V56H46V74L70 66L100 74V120H0Z',
  'M0 84L40 84L50 34L60 84L100 80V120H0Z',
]
const shores = [
  'M0 96C20 84 34 98 52 90S84 84 100 94V120H0Z',
  'M0 90C30 104 60 84 100 100V120H0Z',
  'M0 100C24 92 44 92 64 98S90 96 100 90V120H0Z',
]

const coasts = [
  'M120 120L190 62L228 92L268 48L350 104V134H120Z',
  'M90 122L170 78L205 100L292 40L350 88V134H90Z',
]

/** Draws a landscape. It is always the same for the same name. */
export function drawLandscape(width: string, height: string, name: string) {
  const choose = seededChooser(name)
  const [above, below, far, near] = choose(landscapeColours)
  /**
   * The height of the part that stays visible: a wide picture cuts off the top and the bottom of the landscape. The
   * sun is placed inside this part.
   */
  const visibleHeight = Math.min(120, (100 * +height) / +width)
  const sun = {
    x: choose([22, 36, 66, 78]),
    y: 60 - visibleHeight / 2 + (choose([24, 30, 40]) * visibleHeight) / 120,
  }
  return svgImage(
    width,
    height,
    '0 0 100 120',
    `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="${above}"/><stop offset="1" stop-color="${below}"/></linearGradient></defs>
    <rect width="100" height="120" fill="url(#sky)"/>
    <circle cx="${sun.x}" cy="${sun.y}" r="${choose([6, 9, 11])}" fill="#fff" opacity="0.85"/>
    <path d="${choose(ridges)}" fill="${far}"/><path d="${choose(shores)}" fill="${near}"/>`,
  )
}

/** Draws a landscape with a title and a smaller line below. The name contains both: `渡口征文|写一盏灯`. */
export function drawBanner(width: string, height: string, name: string) {
  const choose = seededChooser(name)
  const [above, below, far, near] = choose(landscapeColours.slice(3, 5))
  const [title, line = ''] = name.split('|')
  return svgImage(
    width,
    height,
    '0 0 350 134',
    `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="${far}"/><stop offset="1" stop-color="${above}"/></linearGradient></defs>
    <rect width="350" height="134" fill="url(#sky)"/>
    <circle cx="${choose([246, 270, 300])}" cy="${choose([34, 42])}" r="13" fill="${below}" opacity="0.9"/>
    <path d="${choose(coasts)}" fill="${far}"/><path d="M0 112C70 96 130 122 210 108S310 100 350 110V134H0Z" fill="${near}"/>
    <g fill="#fff"><text x="20" y="46" font-family="Noto Serif CJK SC, serif" font-weight="600" font-size="20">${title}</text>
    <text x="20" y="68" font-family="Noto Sans CJK SC, sans-serif" font-size="12" opacity="0.85">${line}</text></g>`,
  )
}
