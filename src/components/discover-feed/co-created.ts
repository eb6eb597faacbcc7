import type { DiscoverFeedItem } from '@/api/records/discover-feed'
import { displayUserName } from '@/shell/username-gate'

export type CoCreatedKind = 'world' | 'character' | 'comic'

const fieldNames: Record<CoCreatedKind, Record<'cover' | 'title' | 'summary', string[]>> = {
  world: {
    cover: ['map_image_cover', 'cover', 'cover_image'],
    title: ['name', 'title'],
    summary: ['description', 'summary'],
  },
  character: {
    cover: ['portrait_thumb_url', 'portrait_url', 'cover'],
    title: ['name', 'title'],
    summary: ['biography', 'summary'],
  },
  comic: { cover: ['cover_image', 'cover'], title: ['title'], summary: ['description', 'summary'] },
}

const toInteger = (value: unknown) => Number.parseInt(String(value), 10) || 0

/** Turns a world, character or story from the lists of shared works into a card of the discover feed. */
export function toDiscoverItem(record: Record<string, any>, kind: CoCreatedKind): DiscoverFeedItem {
  const firstFilled = (names: string[]) => String(names.map((name) => record[name]).find(Boolean) ?? '')
  const { author = {}, heat } = record
  const { cover, title, summary } = fieldNames[kind]
  return {
    content_type: kind,
    content_id: record.id,
    cover: firstFilled(cover),
    title: firstFilled(title),
    summary: firstFilled(summary),
    author: {
      id: record.user_id || record.author_id || 0,
      name: displayUserName(author?.name || firstFilled(['creator_name', 'username', 'user_name'])),
      avatar: author?.avatar || firstFilled(['creator_avatar', 'avatar', 'user_avatar']),
    },
    stats: {
      heat: toInteger(heat || heat === 0 ? heat : record.heat_score),
      likes: toInteger(record.like_count),
    },
  }
}
