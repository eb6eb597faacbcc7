/** Of the strip above a web page, with the text that can be read on it. */
export interface StripColor {
  background: string
  text: 'dark' | 'light'
}

export const whiteStrip: StripColor = { background: '#FFFFFF', text: 'dark' }

/** Anything but `#` and 3 or 6 digits gives nothing. */
export function readStripColor(color: unknown): StripColor | undefined {
  const [, digits] = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(String(color).trim()) ?? []
  if (!digits) return undefined
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
  const [red = 0, green = 0, blue = 0] = full.match(/../g)!.map((pair) => parseInt(pair, 16))
  const isDark = (299 * red + 587 * green + 114 * blue) / 1000 < 128
  return { background: `#${full}`, text: isDark ? 'light' : 'dark' }
}
