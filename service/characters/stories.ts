import type { OpenCall } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import type { WorldStoryRow } from '../worlds/rows.ts'
import type { OcCharacterRow } from './rows.ts'

/** Whoever has no part of their own passes through every other story. */
function roleIn({ main_character_ids, supporting_character_ids, id }: WorldStoryRow, character: number) {
  if (main_character_ids.includes(character)) return { role_type: 'main', role_type_label: '主角' }
  if (supporting_character_ids.includes(character))
    return { role_type: 'supporting', role_type_label: '配角' }
  return id % 2 === character % 2 ? { role_type: 'guest', role_type_label: '客串' } : null
}

/** The stories in which somebody appears, as far as the reader may know of them. */
export function storiesOf({ store, user }: OpenCall, { id: character }: OcCharacterRow) {
  const lastChapters = new Map(rowsOf(store.worldChapters).map((chapter) => [chapter.story_id, chapter]))
  return rowsOf(store.worldStories).flatMap((story) => {
    const role = roleIn(story, character)
    if (!role || (!story.privacy_status && story.user_id !== user?.id)) return []
    const { main_character_ids, supporting_character_ids, ...row } = story
    const cast = [...main_character_ids, ...supporting_character_ids]
    const chapter = lastChapters.get(story.id)
    return {
      ...row,
      ...role,
      latest_chapter_no: chapter?.chapter_no,
      latest_chapter_title: chapter?.title,
      is_unpublished: !story.privacy_status,
      characters: cast.slice(0, 5).flatMap((id) => {
        const member = store.ocCharacters[id]
        return member ? { id, name: member.name, avatar: member.portrait_thumb_url } : []
      }),
      character_count: cast.length,
    }
  })
}

type Sorted = Pick<WorldStoryRow, 'primary_category' | 'secondary_category'>

const counted = (names: string[]) =>
  [...new Set(names)].map((name) => ({ name, count: names.filter((other) => other === name).length }))

/** What they are sorted by, each with how many there are. */
export const categoriesOf = (stories: Sorted[]) =>
  counted(stories.map((story) => story.primary_category)).map((primary) => ({
    ...primary,
    children: counted(
      stories
        .filter((story) => story.primary_category === primary.name)
        .map((story) => story.secondary_category),
    ),
  }))
