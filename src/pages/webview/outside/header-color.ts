/** The colour of the header and the status bar above a web page, and whether dark or light text is readable on it. */
export interface HeaderColor {
  background: string
  textTone: 'dark' | 'light'
}

export const whiteHeader: HeaderColor = { background: '#FFFFFF', textTone: 'dark' }

/**
 * Parses the colour that a web page asks for. Returns undefined unless it is a "#" with 3 or 6 hexadecimal digits.
 */
export function parseHeaderColor(color: unknown): HeaderColor | undefined {
  const [, digits] = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(String(color).trim()) ?? []
  if (!digits) return undefined
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
  const [red = 0, green = 0, blue = 0] = full.match(/../g)!.map((pair) => parseInt(pair, 16))
  const isDark = (299 * red + 587 * green + 114 * blue) / 1000 < 128
  return { background: `#${full}`, textTone: isDark ? 'light' : 'dark' }
}
