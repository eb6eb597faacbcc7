import type { ChatUiSettings } from '@/api/records/chat'
import type { Rgb } from '@/view-modules/picture-colour'
import { brightnessOf, tintText, type ChatTheme, type Tint } from './theme'

type Side = 'user' | 'char'

const isColour = (text: string) => /^#[\da-f]{6}$/i.test(text)
/** White while it is still being typed. */
const readColour = (text: string): Rgb => {
  const code = parseInt(/^#?([\da-f]{6})$/i.exec(text)?.[1] ?? 'ffffff', 16)
  return [code >> 16, (code >> 8) & 255, code & 255]
}

/** White words could not be read on a bubble that its user has made lighter than this. */
const lightest = 180
const wordsOnLight = { text: '#1a1a1a', meta: 'rgba(0,0,0,0.6)' }

const chosenOpacity = { user: { bubble: 0.78, border: 0.9 }, char: { bubble: 0.72, border: 0.85 } }

function bubbleColours(settings: ChatUiSettings, theme: ChatTheme, side: Side) {
  const chosen = settings[`bubble_color_${side}`]
  const factor = settings[`bubble_brightness_${side}`] || 1
  const tint = (suited: Tint, opacity: number): Tint => {
    const { colour, ...rest } = chosen ? { colour: readColour(chosen), opacity } : suited
    return { ...rest, colour: colour.map((channel) => Math.min(255, channel * factor)) as unknown as Rgb }
  }
  const bubble = tint(theme[`${side}Bubble`], chosenOpacity[side].bubble)
  const words = brightnessOf(bubble.colour) > lightest ? wordsOnLight : theme
  const text = [settings[`font_color_${side}`], settings.font_color].find(isColour)
  return {
    bg: tintText(bubble),
    border: tintText(tint(theme[`${side}Border`], chosenOpacity[side].border)),
    text: text ?? words.text,
    meta: words.meta,
  }
}

const overlays = { light: [0.35, 0.12, 0.4], dark: [0.28, 0.06, 0.35] }
function overlayOf(tone: ChatTheme['tone']) {
  const [top, middle, bottom] = overlays[tone].map((opacity) => `rgba(10,6,12,${opacity})`)
  return `linear-gradient(${top} 0%, ${middle} 18%, ${middle} 72%, ${bottom} 100%)`
}

const valuesOf = (name: string, values: object) =>
  Object.fromEntries(Object.entries(values).map(([key, value]) => [`--chat-${name}-${key}`, value]))

/** Without a value nothing is blurred: what lies behind a blur of 0 is drawn anew as well. */
const blurOf = (name: string, pixels: number) => (pixels > 0 ? { [name]: `${pixels}px` } : {})

/** What the styles of the page are drawn from. The wallpaper is a full address, or empty. */
export function chatStyle(
  settings: ChatUiSettings,
  theme: ChatTheme,
  wallpaper: string,
): Record<string, string> {
  const text = isColour(settings.font_color) ? settings.font_color : theme.text
  return {
    '--chat-accent': theme.accent,
    '--chat-accent-weak': theme.accentWeak,
    '--chat-accent-soft': theme.accentSoft,
    '--chat-accent-strong': theme.accentStrong,
    '--chat-text': text,
    '--chat-meta': theme.meta,
    '--chat-plate': theme.plate ? tintText(theme.plate) : 'none',
    '--chat-bubble-shadow': theme.bubbleShadow,
    ...valuesOf('bubble-left', bubbleColours(settings, theme, 'char')),
    ...valuesOf('bubble-right', bubbleColours(settings, theme, 'user')),
    ...blurOf('--chat-bubble-blur', settings.bubble_blur),
    ...blurOf('--chat-bubble-left-blur', settings.bubble_blur_char),
    ...blurOf('--chat-bubble-right-blur', settings.bubble_blur_user),
    '--chat-font-size': `calc(${Math.round(30 * (settings.font_scale || 1))} * var(--u))`,
    '--chat-header-bg': 'rgba(12,12,18,0.35)',
    ...(wallpaper && {
      '--chat-wallpaper': `url(${JSON.stringify(wallpaper)})`,
      '--chat-wallpaper-brightness': String(settings.wallpaper_brightness || 1),
      '--chat-overlay': overlayOf(theme.tone),
      ...blurOf('--chat-wallpaper-blur', settings.wallpaper_blur),
      // A blurred picture fades out towards its edges.
      '--chat-wallpaper-scale': settings.wallpaper_blur > 0 ? '1.08' : '1',
    }),
  }
}
