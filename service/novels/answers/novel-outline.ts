import { ok, type Call, type Endpoint } from '../../core/call.ts'
import { composeProse, type People } from '../../core/prose.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { streamReply, thinkingPause, contentEvents } from '../../core/streams.ts'
import { novelOf } from '../owned.ts'
import type { CharacterRow, RelationRow } from '../rows.ts'
import { outlineOf, peopleOf } from '../seed/novels.ts'

type SentCharacter = Omit<CharacterRow, 'id' | 'novel_id'> & {
  relationships: (Omit<RelationRow, 'id' | 'novel_id' | 'from' | 'to'> & { character_name: string })[] | null
}

/** The actions that generate an outline for a novel section by section, and store it together with its characters. */
export const novelOutline: Endpoint = {
  generate_background: (call) => textOrStream(call, sectionOf(call, '故事背景设定')),
  generate_highlights: (call) => textOrStream(call, sectionOf(call, '亮点&简介')),
  generate_plot: (call) => {
    const { hero, friend } = peopleFor(call)
    const relation = {
      character_name: friend,
      relationship: '旧友',
      description: '各藏半张地图',
      directional: false,
    }
    return textOrStream(call, sectionOf(call, '故事主要情节'), {
      relationships: { [hero]: [relation] },
      first_chapter_required_characters: [hero, friend],
    })
  },

  generate_characters: (call) => {
    const { hero, friend } = peopleFor(call)
    return ok({
      protagonists: [
        {
          name: hero,
          description: `三年前离开渡口的人，如今带着半张地图回来。`,
          gender: '男',
          age: '二十七岁',
          personality: '沉默、固执，记得所有人的生日',
          identity: '归来的旧人',
          biography: `${hero}在江边长大，三年前的那场沉船改变了他的一生。`,
        },
      ],
      supportings: [
        {
          name: friend,
          description: `守着最后一盏灯，也守着一个没说出口的约定。`,
          gender: '男',
          age: '三十岁',
          personality: '温和，从不把话说完',
          identity: '守灯人',
          biography: `镇上只有${friend}还记得${hero}，他也只肯承认一半。`,
        },
        {
          name: '白芷',
          description: '药铺的新掌柜，最先发现账本上多出来的名字。',
          gender: '女',
          age: '二十四岁',
          personality: '嘴硬心软，算账从不出错',
          identity: '药铺掌柜',
          biography: '白芷接手药铺那年，账本上多出了一个谁也不认识的名字。',
        },
      ],
    })
  },

  save_characters: (call) => {
    const { body } = call
    saveCharacters(call, novelOf(call, body.novel_id).id, body.characters ?? [])
    return ok(undefined, '保存成功')
  },

  save_new_outline: (call) => {
    const { novel_id, background, plot, highlights } = call.body
    novelOf(call, novel_id).outline =
      `故事背景设定：\n${background}\n\n故事主要情节：\n${plot}\n\n亮点&简介：\n${highlights}`
    return ok(undefined, '保存成功')
  },
}

/** If the novel already has a character of the same name, that character is updated. */
export function saveCharacters({ store }: Call, novel_id: number, sent: SentCharacter[]) {
  const findCharacter = (name: string) =>
    rowsOf(store.characters).find((row) => row.novel_id === novel_id && row.name === name)

  for (const { name, gender, age, identity, personality, biography, type, exit_chapter } of sent) {
    const facts = { name, gender, age, identity, personality, biography, type, exit_chapter }
    const existing = findCharacter(name)
    if (existing) Object.assign(existing, facts)
    else addRow(store.characters, { ...facts, novel_id })
  }
  for (const { name, relationships } of sent)
    for (const { character_name, relationship, description, directional } of relationships ?? []) {
      const [from, to] = [findCharacter(name)?.id, findCharacter(character_name)?.id]
      const isKnown = rowsOf(store.relations).some((row) => row.from === from && row.to === to)
      if (from && to && !isKnown)
        addRow(store.relations, { novel_id, from, to, relationship, description, directional })
    }
}

const peopleFor = ({ body }: Call): People => peopleOf(Number(body.novel_id))

function sectionOf(call: Call, heading: string) {
  const people = peopleFor(call)
  const section = outlineOf(people)
    .split(`${heading}：\n`)[1]
    .split(/\n\n[^\n]+：\n/)[0]
  return heading === '亮点&简介' ? section : `${section}\n\n${composeProse(300, heading.length, people)}`
}

function textOrStream(call: Call, content: string, results: object = {}) {
  if (call.query.stream !== '1') return ok({ content, ...results })
  return streamReply(call, [thinkingPause(call), ...contentEvents(content), { done: true, ...results }])
}
