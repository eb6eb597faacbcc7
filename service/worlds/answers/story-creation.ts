import type { OcCharacterRow } from '../../characters/rows.ts'
import { ok, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { picture } from '../../core/pictures.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { placeFirst } from '../../hub/item-order.ts'
import type { WorldStoryRow } from '../rows.ts'
import { composeQuest, relateInTurn, storyTitles, titleReasons } from '../seed/story-ideas.ts'
import { findWord } from './drafts.ts'
import { worldOf } from './page.ts'

const idsIn = (text: unknown): unknown[] => JSON.parse(String(text || '[]'))

const charactersOf = ({ store }: Call, ids: unknown[]) =>
  ids.map((id) => store.ocCharacters[String(id)]).filter((row): row is OcCharacterRow => Boolean(row))

function rolesIn({ character_ids, main_character_ids }: Call['body']) {
  const mains = idsIn(main_character_ids).map(Number)
  const others = idsIn(character_ids).map(Number)
  return {
    main_character_ids: mains,
    supporting_character_ids: others.filter((id) => !mains.includes(id)),
  }
}

/**
 * Returns the characters of a new story: its heroes, and the other characters whom the user has chosen for the story
 * before the meeting (the discussion about it). Without a meeting, returns only the heroes.
 */
function castOf(call: Call, heroes: OcCharacterRow[]) {
  const appearing = call.store.meetings[String(call.body.task_id)]?.payload.appearing_characters
  const ids = ((appearing ?? []) as { id: number }[]).map(({ id }) => id)
  return [...new Set([...heroes, ...charactersOf(call, ids)])]
}

const networkOf = (cast: OcCharacterRow[], heroes: OcCharacterRow[]) => ({
  characters: cast.map((character) => {
    const { id, name, portrait_url, portrait_thumb_url } = character
    const type = heroes.includes(character) ? 'protagonist' : 'supporting'
    return { id, name, type, portrait_url, portrait_thumb_url }
  }),
  relationships: relateInTurn(cast.map(({ id }) => id)),
})

/** Returns titles that the user has not seen yet. If too few are left, it starts from the beginning. */
function newTitles(known: unknown[], count = 5) {
  const left = storyTitles.filter((title) => !known.includes(title))
  return left.length >= count ? left.slice(0, count) : storyTitles.slice(0, count)
}

/**
 * The actions that create a story after a meeting: its quest (what the story is about), title and cover, and the
 * story itself.
 */
export const storyCreation: Endpoint = {
  generate_story_quest: (call) => {
    const { store, body, charge, user } = call
    const world = worldOf(call, body.worldview_id)
    required(body.task_id, '请先完成角色会议')
    const heroes = charactersOf(call, idsIn(body.main_character_ids))
    const isForWomen = Number(body.gender) === 2
    const quest = {
      story_quest: composeQuest(heroes[0]?.name ?? '守灯人', world.name, isForWomen),
      relationship_network: networkOf(castOf(call, heroes), heroes),
      primary_category: isForWomen ? '古言' : '悬疑',
      secondary_category: isForWomen ? '重逢' : '群像',
    }
    // Stores the quest with the characters' meeting from which it was made. A user who opens this meeting again then
    // finds the quest, too.
    Object.assign(store.meetings[String(body.task_id)]?.result ?? {}, quest)
    charge?.()
    return ok({ ...quest, word_count_remaining: user.word_count })
  },

  generate_story_name: (call) => {
    const { body, charge, user } = call
    worldOf(call, body.worldview_id)
    const cast = charactersOf(call, idsIn(body.character_ids))
    charge?.()
    const names = newTitles(idsIn(body.previous_titles)).map((title, index) => {
      const speaker = cast[index % cast.length]?.name ?? 'AI 编辑'
      const reason = titleReasons[index % titleReasons.length]
      return { title, speaker, expression: `${speaker}强烈推荐使用《${title}》这个书名，因为${reason}` }
    })
    return ok({ names, remaining: user.word_count })
  },

  check_title_pen: ({ store, body }) => {
    const refused = findWord(String(body.title), [...Object.keys(store.refusedWords), ...store.riskyWords])
    return ok(
      refused
        ? { compliant: false, reason: store.refusedWords[refused] ?? '包含敏感内容' }
        : { compliant: true },
    )
  },

  generate_story_cover: (call) => {
    const title = required(call.body.title, '请先填写标题').trim()
    worldOf(call, call.body.worldview_id)
    return ok({ image_url: picture(480, 640, title, call.body.cover_type === 'ai' ? 'landscape' : 'title') })
  },

  create_world_story: (call) => {
    const { store, user, body } = call
    const world = worldOf(call, body.worldview_id)
    if (world.visibility === 'private' && world.user_id !== user.id)
      throw new Refusal('这个世界不对外开放', 403)
    const { id } = addRow<WorldStoryRow>(store.worldStories, {
      user_id: user.id,
      worldview_id: world.id,
      title: required(body.title, '请填写故事标题').trim(),
      description: String(body.description ?? ''),
      cover_image: required(body.cover_image, '请先生成封面'),
      has_published_comic: 0,
      primary_category: String(body.primary_category ?? ''),
      secondary_category: String(body.secondary_category ?? ''),
      gender: Number(body.gender) === 2 ? 2 : 1,
      privacy_status: Number(body.privacy_status) ? 1 : 0,
      serial_status: 0,
      chapter_count: 0,
      like_count: 0,
      heat: 0,
      is_favorite: 0,
      ...rolesIn(body),
      objectives: JSON.parse(body.objectives_json || '{}'),
    })
    placeFirst(call, 'story', id)
    for (const relation of JSON.parse(body.relationship_network_json || '{}').relationships ?? [])
      addRow(store.worldRelations, { ...relation, worldview_id: world.id, story_id: id })
    for (const meeting of rowsOf(store.meetings))
      if (meeting.user_id === user.id && meeting.worldview_id === world.id) meeting.has_story = true
    return ok({ story_id: id }, '故事创建成功')
  },
}
