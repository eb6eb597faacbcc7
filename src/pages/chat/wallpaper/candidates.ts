import type { Moment } from '@/api/records/moment'
import type { OcCharacter, Portrait } from '@/api/records/oc-character'
import type { Id } from '@/api/records/reply'
import { firstCharacters } from '@/shell/formatters'

/** A picture that can lie behind a chat. */
export interface WallpaperCandidate {
  id: Id
  /** Empty where the picture is missing. */
  image: string
  thumb: string
  title: string
  isCurrent?: boolean
}

type Listed = Portrait & Pick<Moment, 'content'> & { name?: string; title?: string }

export function readCandidate(row: Listed): WallpaperCandidate {
  const image = row.url || row.portrait_url || row.image_url || row.thumb_url || ''
  const content = firstCharacters((row.content ?? '').replace(/\s+/g, ' ').trim(), 20)
  return {
    id: row.id,
    image,
    thumb: row.thumb_url || image,
    title: row.name || row.title || row.play_name || content,
  }
}

/** The album with the portrait that stands for the character once, and first. */
export function withCurrentPortrait(rows: Listed[], character: Partial<OcCharacter>): WallpaperCandidate[] {
  const { portrait_url, portrait_thumb_url } = character
  const image = portrait_url || portrait_thumb_url
  if (!image) return rows.map(readCandidate)
  const isCurrent = (row: Listed) =>
    Number(row.is_display) === 1 ||
    [portrait_url, portrait_thumb_url].includes(
      readCandidate(row).image || row.portrait_thumb_url || undefined,
    )
  const current = { id: 'current', image, thumb: portrait_thumb_url || image, title: '', isCurrent: true }
  return [current, ...rows.filter((row) => !isCurrent(row)).map(readCandidate)]
}
