import type { Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import { pick } from '../core/seeding.ts'
import { daysAgo } from '../core/times.ts'
import { adventuresOf } from './gugu/adventures.ts'

/**
 * Something that a character has experienced. The user can choose a memory for a chat with the character, and the
 * chat page shows its title.
 */
interface Memory {
  id: number
  type: 'adventure' | 'moment' | 'story'
  title: string
  subtitle: string
  cover: string
  created_at: string
  /** The category of the memory. Requests can filter memories by it with `filter_type`. */
  kind: string
}

const adventureMemories = (store: Store, character: number): Memory[] =>
  adventuresOf(store, character).map(({ id, title, story, thumb_url, created_at }) => ({
    id,
    type: 'adventure',
    title,
    subtitle: story,
    cover: thumb_url,
    created_at,
    kind: thumb_url ? 'image' : 'text',
  }))

const momentMemories = (store: Store, character: number): Memory[] =>
  rowsOf(store.moments)
    .filter(({ character_id }) => character_id === character)
    .map(({ id, content, thumb_url, created_at }) => ({
      id,
      type: 'moment',
      title: content.split(/[，。]/)[0],
      subtitle: content,
      cover: thumb_url,
      created_at,
      kind: pick(['manual', 'gugu_play', 'comic_publish'], id),
    }))

const storyMemories = (store: Store, character: number): Memory[] =>
  rowsOf(store.worldStories)
    .filter(({ id }) => id % 7 === character % 7)
    .map(({ id, title, description, cover_image }) => ({
      id,
      type: 'story',
      title,
      subtitle: description,
      cover: cover_image,
      created_at: daysAgo(id),
      kind: '',
    }))

export function memoriesOf(store: Store, character: number, type: unknown): Memory[] {
  if (type === 'adventure') return adventureMemories(store, character)
  return type === 'moment'
    ? momentMemories(store, character)
    : type === 'story'
      ? storyMemories(store, character)
      : []
}
