import { watch } from 'vue'
import type { ComicFont } from '@/api/records/comics'
import { resolveAssetUrl } from '@/shell/asset-url'
import { useOptionList } from '../frame/useOptionList'

const registeredFonts = new Set<string>()

/**
 * Registers a font for the whole app. The browser downloads the font, which has several megabytes, only when a text
 * uses it. If the download fails, the font is registered again the next time the editor opens.
 */
function registerFont({ family, url }: ComicFont) {
  const address = resolveAssetUrl(url)
  if (!family || !address || registeredFonts.has(family)) return
  try {
    const font = new FontFace(family, `url(${JSON.stringify(address)})`, { display: 'swap' })
    document.fonts.add(font)
    registeredFonts.add(family)
    font.loaded.catch(() => {
      document.fonts.delete(font)
      registeredFonts.delete(family)
    })
  } catch {
    // If the font cannot be registered, texts that use it are shown in the default font.
  }
}

export function useFonts() {
  const fontList = useOptionList<ComicFont>('list_fonts', 'fonts')
  watch(fontList.value, (list) => list?.forEach(registerFont))
  return fontList
}
