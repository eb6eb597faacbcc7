const fontNames: [test: (family: string) => boolean, label: string][] = [
  [(family) => !family, '默认字体'],
  [(family) => family.includes('dao'), '刀隶体'],
  [(family) => family.includes('dongfang') || family.includes('dakai'), '东方大楷'],
  [(family) => family.includes('fangyuan'), '方圆体'],
  [(family) => family.includes('shuhei'), '数黑体'],
  [(family) => family.includes('agile'), '敏捷体'],
  [(family) => family === 'msyh', '雅黑体'],
  [(family) => family === 'msyhbd', '雅黑粗体'],
  [(family) => family === 'msyhl', '雅黑细体'],
  [(family) => family === 'simhei', '黑体'],
  [(family) => family === 'simkai', '楷体'],
]

/**
 * The names for the weights of the PuHui font. The first entry whose English word is in the font's name is used, so
 * "extrabold" has to come before "bold".
 */
const puhuiNames = [
  ['black', '普惠黑体'],
  ['heavy', '普惠重体'],
  ['extrabold', '普惠特粗体'],
  ['semibold', '普惠半粗体'],
  ['bold', '普惠粗体'],
  ['medium', '普惠中粗体'],
  ['regular', '普惠常规体'],
  ['light', '普惠细体'],
  ['thin', '普惠细体'],
] as const

/** Returns the Chinese name of a font. Unknown fonts are shown as the service names them. */
export function fontLabel(family = ''): string {
  const lowerCaseName = family.toLowerCase()
  const plainName = lowerCaseName.replace(/[-_\s]+/g, '')
  const match = fontNames.find(([test]) => test(plainName))
  if (match) return match[1]
  if (!lowerCaseName.includes('puhui')) return family
  return puhuiNames.find(([weight]) => lowerCaseName.includes(weight))?.[1] ?? '普惠常规体'
}
