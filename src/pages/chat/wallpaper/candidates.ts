import type { Moment } from '@/api/records/moment'
import type { OcCharacter, Portrait } from '@/api/records/oc-character'
import type { Id } from '@/api/records/reply'
import { firstCharacters } from '@/shell/formatters'

export interface WallpaperCandidate {
  id: Id
  /** The address of the image; empty if the service sends none. */
  imageUrl: string
  thumbUrl: string
  title: string
  isCurrentPortrait?: boolean
}

/**
 * An image from one of the panel's tabs: the character's album, the collection (收集册) or the character's posts (动态).
 * The service uses different field names for each of them.
 */
type ImageEntry = Portrait & Pick<Moment, 'content'> & { name?: string; title?: string }

export function readCandidate(row: ImageEntry): WallpaperCandidate {
  const imageUrl = row.url || row.portrait_url || row.image_url || row.thumb_url || ''
  const content = firstCharacters((row.content ?? '').replace(/\s+/g, ' ').trim(), 20)
  return {
    id: row.id,
    imageUrl,
    thumbUrl: row.thumb_url || imageUrl,
    title: row.name || row.title || row.play_name || content,
  }
}

/**
 * Returns the images of the character's album. The current portrait comes first, and other entries with the same
 * image are left out.
 */
export function withCurrentPortrait(
  rows: ImageEntry[],
  character: Partial<OcCharacter>,
): WallpaperCandidate[] {
  const { portrait_url, portrait_thumb_url } = character
  const imageUrl = portrait_url || portrait_thumb_url
  if (!imageUrl) return rows.map(readCandidate)
  const isCurrentPortrait = (row: ImageEntry) =>
    Number(row.is_display) === 1 ||
    [portrait_url, portrait_thumb_url].includes(
      readCandidate(row).imageUrl || row.portrait_thumb_url || undefined,
    )
  const currentPortrait = {
    id: 'current',
    imageUrl,
    thumbUrl: portrait_thumb_url || imageUrl,
    title: '',
    isCurrentPortrait: true,
  }
  return [currentPortrait, ...rows.filter((row) => !isCurrentPortrait(row)).map(readCandidate)]
}
