import { commentsOn } from '../../comments/comments.ts'
import { ok, pageOf, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { searchRows, rowsOf } from '../../core/rows.ts'
import { eraOf } from '../eras.ts'
import { markersOf } from '../maps.ts'
import type { WorldStoryRow } from '../rows.ts'
import { fullTextOf } from '../seed/archives.ts'
import { worldStoryCategories } from '../seed/story-categories.ts'
import { draftOf } from './drafts.ts'
import { reactionsTo, toggle } from './marks.ts'

export function worldOf({ store, user }: Call, id: unknown) {
  const world = store.worlds[String(id)]
  if (!world || (world.visibility === 'private' && world.user_id !== user.id))
    throw new Refusal('世界不存在或已被删除', 404)
  return world
}

const isIn = (world: { id: number }) => (row: { worldview_id: number }) => row.worldview_id === world.id

function shownStory({ store }: Call, story: WorldStoryRow) {
  const { username, avatar } = store.users[story.user_id]
  const later = rowsOf(store.worldStories).filter(({ id }) => id > story.id)
  return { ...story, author_name: username, author_avatar: avatar, is_new: later.length < 3 ? 1 : 0 }
}

const storyOrders: Record<string, (story: WorldStoryRow) => number> = {
  newest: ({ id }) => id,
  hottest: ({ heat }) => heat,
  chapters: ({ chapter_count }) => chapter_count,
}

const marksOn = ({ store }: Call) => ({ liked: store.likedWorlds, kept: store.keptWorlds })

/** Returns the data of a world that is not published yet. Only its author can load it. */
function draftPage(call: Call) {
  const { id, fields, map_image_original } = draftOf(call, call.query.id)
  return { ...fields, id, visibility: 'private', map_image_original, is_creator: true }
}

/** The actions of a world's page: its description, map, likes and stories. */
export const worldPage: Endpoint = {
  detail: (call) => {
    const { store, user, query } = call
    const draft = store.worldDrafts[query.id]
    if (draft && !draft.isPublished) return ok(draftPage(call))
    const world = worldOf(call, query.id)
    const { username, avatar } = store.users[world.user_id]
    return ok({
      ...world,
      ...eraOf(world),
      ...reactionsTo(call, marksOn(call), world),
      description: world.id in store.worldDrafts ? world.description : fullTextOf(world),
      map_image_cover: world.map_image_original ?? world.map_image_cover,
      creator_name: username,
      creator_avatar: avatar,
      is_creator: world.user_id === user.id,
      can_create_story: world.visibility === 'public' || world.user_id === user.id,
      main_characters: rowsOf(store.residents).filter(isIn(world)),
      comment_count: commentsOn(call, `worldview:${world.id}`).length,
    })
  },

  get_map_markers: ({ query }) => ok({ markers: markersOf(query.worldview_id) }),

  toggle_worldview_like: (call) => {
    const world = worldOf(call, call.body.worldview_id)
    toggle(call, marksOn(call).liked, world)
    return ok(reactionsTo(call, marksOn(call), world))
  },
  toggle_worldview_favorite: (call) => {
    const world = worldOf(call, call.body.worldview_id)
    toggle(call, marksOn(call).kept, world)
    return ok(reactionsTo(call, marksOn(call), world))
  },
  record_worldview_share: () => ok(),

  get_world_stories: (call) => {
    const { store, user, query } = call
    const valueOf = storyOrders[query.sort] ?? storyOrders.newest
    const stories = rowsOf(store.worldStories)
      .filter(isIn(worldOf(call, query.worldview_id)))
      .filter((story) => story.privacy_status || story.user_id === user.id)
      .filter(({ gender }) => !Number(query.gender) || gender === Number(query.gender))
      .filter(
        ({ primary_category, secondary_category }) =>
          [primary_category, ''].includes(query.primary_category ?? '') &&
          [secondary_category, ''].includes(query.secondary_category ?? ''),
      )
      .sort((one, other) => valueOf(other) - valueOf(one))
      .map((story) => shownStory(call, story))
    return ok(
      pageOf(
        searchRows(stories, query.keyword, (row) => [row.title, row.description]),
        query,
      ),
    )
  },

  get_story_categories: ({ query }) => {
    const names = worldStoryCategories[query.type === 'secondary' ? 'secondary' : 'primary']
    const rows = names.map((name, index) => ({ id: index + 1, name }))
    const { list, ...page } = pageOf(
      searchRows(rows, query.keyword, ({ name }) => [name]),
      query,
    )
    return ok({ items: list, ...page })
  },
}
