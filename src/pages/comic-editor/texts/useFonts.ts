import { watch } from 'vue'
import type { ComicFont } from '@/api/records/comics'
import { resolveAssetUrl } from '@/shell/asset-url'
import { useOptions } from '../frame/useOptions'

const known = new Set<string>()

/**
 * Once for the whole app. A font of several megabytes is fetched when the first text is set in it; if that fails, the next
 * visit tries again.
 */
function makeKnown({ family, url }: ComicFont) {
  const address = resolveAssetUrl(url)
  if (!family || !address || known.has(family)) return
  try {
    const font = new FontFace(family, `url(${JSON.stringify(address)})`, { display: 'swap' })
    document.fonts.add(font)
    known.add(family)
    font.loaded.catch(() => {
      document.fonts.delete(font)
      known.delete(family)
    })
  } catch {
    // Its texts stand in the usual one.
  }
}

/** The fonts that texts of comics can be set in. */
export function useFonts() {
  const fonts = useOptions<ComicFont>('list_fonts', 'fonts')
  watch(fonts.value, (list) => list?.forEach(makeKnown))
  return fonts
}
