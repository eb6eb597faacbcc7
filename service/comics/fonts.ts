import { readFileSync } from 'node:fs'

/** The fonts for texts in comics: Noto Serif and Noto Sans, reduced to the most frequent Chinese characters. */
const files: Record<string, string> = { 宋体: 'songti', simhei: 'simhei' }

const pathOf = (file: string) => `/uploads/fonts/${file}.woff2`

export const comicFonts = Object.entries(files).map(([family, file]) => ({ family, url: pathOf(file) }))

export function fontAt(path: string) {
  const file = Object.values(files).find((name) => pathOf(name) === path)
  return file && new Uint8Array(readFileSync(new URL(`./fonts/${file}.woff2`, import.meta.url)))
}
