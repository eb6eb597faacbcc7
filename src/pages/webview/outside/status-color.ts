import { setStatusBar } from '@/platform/system'

/** Gives the phone's status bar a colour, with the text that can be read on it. Anything but `#` and 3 or 6 digits is ignored. */
export function applyStatusColor(color: unknown): boolean {
  const [, digits = ''] = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(String(color).trim()) ?? []
  if (!digits) return false
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
  const [red = 0, green = 0, blue = 0] = full.match(/../g)!.map((pair) => parseInt(pair, 16))
  const isDark = (299 * red + 587 * green + 114 * blue) / 1000 < 128
  setStatusBar(isDark ? 'light' : 'dark', `#${full}`)
  return true
}
