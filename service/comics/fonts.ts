import { readFileSync } from 'node:fs'

/** Noto Serif and Noto Sans, with the most frequent characters only. */
const files: Record<string, string> = { 宋体: 'songti', simhei: 'simhei' }

const pathOf = (file: string) => `/uploads/fonts/${file}.woff2`

export const comicFonts = Object.entries(files).map(([family, file]) => ({ family, url: pathOf(file) }))

export function fontAt(path: string) {
  const file = Object.values(files).find((name) => pathOf(name) === path)
  return file && new Uint8Array(readFileSync(new URL(`./fonts/${file}.woff2`, import.meta.url)))
}
