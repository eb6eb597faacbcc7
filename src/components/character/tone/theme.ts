import { toHsl, toRgb, type Rgb } from '@/view-modules/picture-colour'
import { DEFAULT_PORTRAIT_TONE } from './portrait-tone'

/** `hue` is in degrees, `saturation` and `lightness` are in percent. */
function hslToRgbText(hue: number, saturation: number, lightness: number) {
  const colour = toRgb({ hue, saturation: saturation / 100, lightness: lightness / 100 })
  return `rgb(${colour.map(Math.round).join(', ')})`
}

/**
 * Returns the colours for the page of a character as CSS variables. They are based on the hue of its portrait, and
 * differ in lightness.
 */
export function themeFromTone(colour: Rgb): Record<string, string> {
  const { hue, saturation } = toHsl(colour)
  const baseSaturation = Math.max(25, saturation * 100)
  const luxuryHue = (hue + 30) % 360
  const darkTone = hslToRgbText(hue, baseSaturation * 0.6, 22)
  return {
    '--cd-bg': darkTone,
    '--cd-panel': hslToRgbText(hue, baseSaturation * 0.45, 28),
    '--cd-card': hslToRgbText(hue, baseSaturation * 0.4, 34),
    '--cd-accent': hslToRgbText(hue, Math.min(100, baseSaturation * 1.1), 65),
    '--cd-accent-soft': hslToRgbText(hue, baseSaturation * 0.6, 35),
    '--cd-accent-lux': hslToRgbText(luxuryHue, Math.min(100, baseSaturation * 1.1), 55),
    '--cd-accent-lux-dark': hslToRgbText(luxuryHue, baseSaturation * 0.9, 28),
    '--cd-text': 'rgba(255,255,255,0.92)',
    '--cd-text-sub': 'rgba(255,255,255,0.6)',
    '--cd-border': `hsla(${Math.round(hue)}, ${Math.round(baseSaturation * 0.5)}%, 100%, 0.08)`,
    background: `linear-gradient(180deg, ${darkTone} 0%, ${hslToRgbText(hue, baseSaturation * 0.5, 10)} 100%)`,
  }
}

/** A neutral dark theme, used until the colour of the portrait is known. */
export const loadingTheme = {
  ...themeFromTone(DEFAULT_PORTRAIT_TONE),
  '--cd-bg': '#14161C',
  '--cd-accent': 'rgba(255, 255, 255, 0.55)',
  '--cd-accent-soft': 'rgba(255, 255, 255, 0.15)',
  background: '#14161C',
}
