import type { OpenCall } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import type { WorldStoryRow } from '../worlds/rows.ts'
import type { OcCharacterRow } from './rows.ts'

/**
 * Returns the role of a character in a story. Characters outside the cast are guests in half of the stories, so that
 * each character has some stories to show.
 */
function roleIn({ main_character_ids, supporting_character_ids, id }: WorldStoryRow, character: number) {
  if (main_character_ids.includes(character)) return { role_type: 'main', role_type_label: '主角' }
  if (supporting_character_ids.includes(character))
    return { role_type: 'supporting', role_type_label: '配角' }
  return id % 2 === character % 2 ? { role_type: 'guest', role_type_label: '客串' } : null
}

/** Returns the stories in which a character appears. Private stories are visible to their author only. */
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

type Categorized = Pick<WorldStoryRow, 'primary_category' | 'secondary_category'>

const countNames = (names: string[]) =>
  [...new Set(names)].map((name) => ({ name, count: names.filter((other) => other === name).length }))

/** Returns the primary and secondary categories of the stories, with the number of stories in each. */
export const categoriesOf = (stories: Categorized[]) =>
  countNames(stories.map((story) => story.primary_category)).map((primary) => ({
    ...primary,
    children: countNames(
      stories
        .filter((story) => story.primary_category === primary.name)
        .map((story) => story.secondary_category),
    ),
  }))
