import { commentsOn } from '../../comments/comments.ts'
import { ok, pageOf, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { picture } from '../../core/pictures.ts'
import { rowsOf } from '../../core/rows.ts'
import { findWord } from './drafts.ts'
import { reactionsTo, toggle } from './marks.ts'

export function storyOf({ store, user }: Call, id: unknown) {
  const story = store.worldStories[String(id)]
  if (!story) throw new Refusal('故事不存在或已被删除', 404)
  if (!story.privacy_status && story.user_id !== user.id) throw new Refusal('这个故事没有公开', 403)
  return story
}

export function ownStoryOf(call: Call, id: unknown) {
  const story = storyOf(call, id)
  if (story.user_id !== call.user.id) throw new Refusal('只有故事的创建者可以这样做', 403)
  return story
}

function membersOf({ store }: Call, ids: number[]) {
  return ids.flatMap((id) => {
    const character = store.ocCharacters[id]
    if (!character) return []
    const { name, gender, occupation, portrait_url, portrait_thumb_url } = character
    return { id, name, gender, occupation, portrait_url, portrait_thumb_url }
  })
}

export const chaptersOf = ({ store }: Call, story: number) =>
  rowsOf(store.worldChapters).filter(({ story_id }) => story_id === story)

const marksOn = ({ store }: Call) => ({ liked: store.likedStories, kept: store.keptStories })

function reactions(call: Call, story: ReturnType<typeof storyOf>) {
  const { is_favorite: is_favorited, ...counts } = reactionsTo(call, marksOn(call), story)
  return { ...counts, is_favorited, heat: story.heat }
}

function existingCharacterIds({ store }: Call, ids: unknown) {
  const characterIds = (Array.isArray(ids) ? ids : []).map(Number)
  if (characterIds.some((id) => !store.ocCharacters[id])) throw new Refusal('角色不存在或已被删除', 404)
  return characterIds
}

export const worldStories: Endpoint = {
  get_story_detail: (call) => {
    const { store, user, query } = call
    const { main_character_ids, supporting_character_ids, ...story } = storyOf(call, query.story_id)
    const author = store.users[story.user_id]
    return ok({
      ...story,
      ...reactions(call, storyOf(call, story.id)),
      worldview_name: store.worlds[story.worldview_id]?.name,
      author_id: author.id,
      author_name: author.username,
      author_avatar: author.avatar,
      is_creator: story.user_id === user.id,
      main_characters: membersOf(call, main_character_ids),
      supporting_characters: membersOf(call, supporting_character_ids),
      chapter_count: chaptersOf(call, story.id).length,
      comment_count: commentsOn(call, `story:${story.id}`).length,
    })
  },

  get_story_chapters: (call) => {
    const { body } = call
    const { list, has_more } = pageOf(chaptersOf(call, storyOf(call, body.story_id).id), body)
    return ok({ list, has_more })
  },

  toggle_story_like: (call) => {
    const story = storyOf(call, call.body.story_id)
    story.heat += toggle(call, marksOn(call).liked, story) ? 5 : -5
    return ok(reactions(call, story))
  },
  toggle_story_favorite: (call) => {
    const story = storyOf(call, call.body.story_id)
    story.heat += toggle(call, marksOn(call).kept, story) ? 8 : -8
    return ok(reactions(call, story))
  },
  record_story_share: (call) => {
    const story = storyOf(call, call.body.story_id)
    story.heat += 10
    return ok({ heat: story.heat })
  },

  update_story_characters: (call) => {
    const { body } = call
    const story = ownStoryOf(call, body.story_id)
    story.main_character_ids = existingCharacterIds(call, body.main_character_ids)
    story.supporting_character_ids = existingCharacterIds(call, body.supporting_character_ids)
    return ok(undefined, '保存成功')
  },

  update_story_properties: (call) => {
    const { store, body } = call
    const story = ownStoryOf(call, body.story_id)
    const title = required(body.title, '故事标题不能为空').trim()
    const description = String(body.description ?? '')
    const refused = findWord(title + description, [...Object.keys(store.refusedWords), ...store.riskyWords])
    if (refused) throw new Refusal(`书名或简介未通过审核：${store.refusedWords[refused] ?? '包含敏感内容'}`)
    const objectives = { ...story.objectives, background: description }
    const cover_image = String(body.cover_image || story.cover_image)
    Object.assign(story, { title, description, objectives, cover_image })
    return ok({ cover_image }, '保存成功')
  },

  regenerate_story_cover: (call) => {
    const { store, body } = call
    const { title } = ownStoryOf(call, body.story_id)
    return ok({ cover_image: picture(480, 640, `${body.title || title}·${++store.coverTurn}`, 'landscape') })
  },
}
