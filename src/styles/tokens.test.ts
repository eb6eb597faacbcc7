import { readFileSync } from 'node:fs'
import { describe, expect, it } from 'vitest'

const tokens = readFileSync('src/styles/tokens.css', 'utf8')

/** Returns the relative luminance of a grey or colour token, from 0 (black) to 1 (white). */
function luminanceOf(token: string) {
  const digits = new RegExp(`--${token}: #(\\w+);`).exec(tokens)![1]!
  const hex = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
  const [red, green, blue] = [0, 2, 4].map((start) => {
    const part = parseInt(hex.slice(start, start + 2), 16) / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

describe('grey texts', () => {
  // 4.5 is the contrast that people with weak eyes need to read small texts.
  it.each(['card', 'page', 'quiet'])('are dark enough to be read on --%s', (background) => {
    expect((luminanceOf(background) + 0.05) / (luminanceOf('ink-3') + 0.05)).toBeGreaterThanOrEqual(4.5)
  })
})
