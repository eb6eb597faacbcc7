import type { ChatUiSettings } from '@/api/records/chat'
import type { Rgb } from '@/view-modules/picture-colour'
import { brightnessOf, cssColour, type ChatTheme, type Tint } from './theme'

type Side = 'user' | 'char'

const isColour = (text: string) => /^#[\da-f]{6}$/i.test(text)
/** Returns white for a colour code that is still being typed. */
const readColour = (text: string): Rgb => {
  const code = parseInt(/^#?([\da-f]{6})$/i.exec(text)?.[1] ?? 'ffffff', 16)
  return [code >> 16, (code >> 8) & 255, code & 255]
}

/** Bubbles that the user has made brighter than this get dark text. */
const maxBrightnessForWhiteText = 180
const textOnLightBubble = { text: '#1a1a1a', meta: 'rgba(0,0,0,0.6)' }

const opacityOfChosenColour = { user: { bubble: 0.78, border: 0.9 }, char: { bubble: 0.72, border: 0.85 } }

function bubbleColours(settings: ChatUiSettings, theme: ChatTheme, side: Side) {
  const chosenColour = settings[`bubble_color_${side}`]
  const brightness = settings[`bubble_brightness_${side}`] || 1
  /** Replaces the theme's colour by the one that the user has chosen, if any, and applies the brightness. */
  const withSettings = (themeTint: Tint, opacity: number): Tint => {
    const { colour, ...rest } = chosenColour ? { colour: readColour(chosenColour), opacity } : themeTint
    return { ...rest, colour: colour.map((channel) => Math.min(255, channel * brightness)) as unknown as Rgb }
  }
  const bubble = withSettings(theme[`${side}Bubble`], opacityOfChosenColour[side].bubble)
  const defaultText = brightnessOf(bubble.colour) > maxBrightnessForWhiteText ? textOnLightBubble : theme
  const text = [settings[`font_color_${side}`], settings.font_color].find(isColour)
  return {
    bg: cssColour(bubble),
    border: cssColour(withSettings(theme[`${side}Border`], opacityOfChosenColour[side].border)),
    text: text ?? defaultText.text,
    meta: defaultText.meta,
  }
}

/** The opacity of the dark layer over the wallpaper: at the top, in the middle and at the bottom. */
const overlayOpacities = { light: [0.35, 0.12, 0.4], dark: [0.28, 0.06, 0.35] }
function overlayGradient(tone: ChatTheme['tone']) {
  const [top, middle, bottom] = overlayOpacities[tone].map((opacity) => `rgba(10,6,12,${opacity})`)
  return `linear-gradient(${top} 0%, ${middle} 18%, ${middle} 72%, ${bottom} 100%)`
}

const cssVariables = (name: string, values: object) =>
  Object.fromEntries(Object.entries(values).map(([key, value]) => [`--chat-${name}-${key}`, value]))

/** Returns no variable for 0, because a blur costs time even if its radius is 0. */
const blurVariable = (name: string, pixels: number) => (pixels > 0 ? { [name]: `${pixels}px` } : {})

/** The CSS variables that all parts of the chat use. `wallpaper` is a full address, or empty. */
export function chatStyle(
  settings: ChatUiSettings,
  theme: ChatTheme,
  wallpaper: string,
): Record<string, string> {
  const text = isColour(settings.font_color) ? settings.font_color : theme.text
  return {
    '--chat-accent': theme.accent,
    '--chat-accent-weak': theme.accentFaint,
    '--chat-accent-soft': theme.accentMedium,
    '--chat-accent-strong': theme.accentStrong,
    '--chat-text': text,
    '--chat-meta': theme.meta,
    '--chat-plate': theme.textBackground ? cssColour(theme.textBackground) : 'none',
    '--chat-bubble-shadow': theme.bubbleShadow,
    ...cssVariables('bubble-left', bubbleColours(settings, theme, 'char')),
    ...cssVariables('bubble-right', bubbleColours(settings, theme, 'user')),
    ...blurVariable('--chat-bubble-blur', settings.bubble_blur),
    ...blurVariable('--chat-bubble-left-blur', settings.bubble_blur_char),
    ...blurVariable('--chat-bubble-right-blur', settings.bubble_blur_user),
    '--chat-font-size': `calc(${Math.round(30 * (settings.font_scale || 1))} * var(--u))`,
    '--chat-header-bg': 'rgba(12,12,18,0.35)',
    ...(wallpaper && {
      '--chat-wallpaper': `url(${JSON.stringify(wallpaper)})`,
      '--chat-wallpaper-brightness': String(settings.wallpaper_brightness || 1),
      '--chat-overlay': overlayGradient(theme.tone),
      ...blurVariable('--chat-wallpaper-blur', settings.wallpaper_blur),
      // Enlarged, so that the transparent edges of the blurred image are outside of the page.
      '--chat-wallpaper-scale': settings.wallpaper_blur > 0 ? '1.08' : '1',
    }),
  }
}
