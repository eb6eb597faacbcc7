import { fontAt } from '../comics/fonts.ts'
import type { Store } from './call.ts'
import { drawPicture } from './pictures.ts'

/**
 * Returns the file at this path: a picture that is drawn for this request, a font, or a file that a user has
 * uploaded.
 */
export function fileAt({ uploads }: Store, path: string): Response | undefined {
  const drawn = drawPicture(path)
  if (drawn)
    return new Response(drawn, {
      headers: { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=3600' },
    })
  const font = fontAt(path)
  if (font) return new Response(font, { headers: { 'Content-Type': 'font/woff2' } })
  const upload = uploads[path]
  return upload && new Response(upload.bytes, { headers: { 'Content-Type': upload.type } })
}
