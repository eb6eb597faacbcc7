import { toHsl, toRgb, type Rgb } from '@/view-modules/picture-colour'

export interface Tint {
  colour: Rgb
  opacity: number
}

/** Colours of the chat that go with a wallpaper. */
export interface ChatTheme {
  tone: 'light' | 'dark'
  accent: string
  accentFaint: string
  accentMedium: string
  accentStrong: string
  text: string
  /** The text colour of times, hints and the character's actions. */
  meta: string
  bubbleShadow: string
  charBubble: Tint
  charBorder: Tint
  userBubble: Tint
  userBorder: Tint
  /** Background of text that stands outside of the bubbles. Missing if the wallpaper is dark enough for white text. */
  textBackground?: Tint
}

export const defaultTheme: Readonly<ChatTheme> = {
  tone: 'dark',
  accent: '#A0A0B0',
  accentFaint: 'rgba(255,255,255,0.12)',
  accentMedium: 'rgba(255,255,255,0.35)',
  accentStrong: 'rgba(255,255,255,0.55)',
  text: '#fff',
  meta: 'rgba(255,255,255,0.7)',
  bubbleShadow: '0 3px 14px rgba(0,0,0,0.25), 0 0 0 1px rgba(255,255,255,0.12)',
  charBubble: { colour: [15, 10, 20], opacity: 0.48 },
  charBorder: { colour: [255, 255, 255], opacity: 0.12 },
  userBubble: { colour: [35, 18, 28], opacity: 0.55 },
  userBorder: { colour: [255, 255, 255], opacity: 0.15 },
}

const maxBrightnessWithoutBackground = 80

/** Perceived brightness, from 0 to 255. */
export const brightnessOf = ([red, green, blue]: Rgb) => 0.299 * red + 0.587 * green + 0.114 * blue

export const cssColour = ({ colour, opacity }: Tint) => `rgba(${colour.map(Math.round).join(',')},${opacity})`
const hexColour = (colour: Rgb) =>
  `#${colour.map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`

/**
 * Returns colours that go with a wallpaper of this average colour. The bubbles are always dark enough for white text.
 */
export function deriveChatTheme(average: Rgb, brightness = brightnessOf(average)): ChatTheme {
  const { hue, saturation, lightness } = toHsl(average)
  const bubbleLightness = lightness > 0.5 ? 0.22 : Math.max(lightness, 0.2)
  const bubbleColour = toRgb({
    hue,
    saturation: Math.min(0.55, saturation * 0.75),
    lightness: bubbleLightness,
  })
  const accent = toRgb({
    hue,
    saturation: Math.min(0.75, saturation * 0.9),
    lightness: bubbleLightness + 0.35,
  })
  const isLight = brightness > 130
  const textBackground = {
    colour: toRgb({ hue, saturation: saturation * 0.5, lightness: 0.2 }),
    opacity: 0.6,
  }
  return {
    tone: isLight ? 'light' : 'dark',
    accent: hexColour(accent),
    accentFaint: cssColour({ colour: accent, opacity: 0.15 }),
    accentMedium: cssColour({ colour: accent, opacity: 0.5 }),
    accentStrong: cssColour({ colour: accent, opacity: 0.75 }),
    text: '#fff',
    meta: 'rgba(255,255,255,0.85)',
    bubbleShadow: isLight
      ? '0 3px 14px rgba(0,0,0,0.28), 0 0 0 1px rgba(0,0,0,0.18)'
      : '0 3px 14px rgba(0,0,0,0.25), 0 0 0 1px rgba(255,255,255,0.12)',
    charBubble: { colour: bubbleColour, opacity: 0.72 },
    charBorder: { colour: bubbleColour, opacity: 0.85 },
    userBubble: { colour: bubbleColour, opacity: 0.78 },
    userBorder: { colour: bubbleColour, opacity: 0.9 },
    textBackground: brightness > maxBrightnessWithoutBackground ? textBackground : undefined,
  }
}
