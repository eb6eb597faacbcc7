import { ok, withoutLogin, required, type Call, type Endpoint } from '../../core/call.ts'
import { picture } from '../../core/pictures.ts'
import { addRow, groupRows, rowsOf } from '../../core/rows.ts'
import { streamReply, thinkingPause, contentEvents } from '../../core/streams.ts'
import { timeText } from '../../core/times.ts'
import { keepPicture, pictureIn } from '../../core/uploads.ts'
import { countWords } from '../../core/words.ts'
import { novelOf } from '../owned.ts'
import type { ChapterRow, NovelRow } from '../rows.ts'
import { emptyStoryParts } from '../seed/short-stories.ts'
import { chooseTemplate } from '../templates.ts'
import { novelOutline, saveCharacters } from './novel-outline.ts'
import { shortStory, storyPartsIn } from './short-story.ts'

const titles = ['明日之信', '七灯渡', '鹭洲旧事', '无名者的来信', '沉灯记', '借来的黎明']

export const novel: Endpoint = {
  list: (call) => ok(worksOf(call)),

  detail: (call) => {
    const novel = novelOf(call, call.query.id)
    return ok({ ...novel, template: call.store.templates[novel.template_id] })
  },

  create: (call) => {
    const { store, user, body } = call
    const title = required(body.title, '请输入小说名称').trim()
    const novel = addRow(store.novels, {
      user_id: user.id,
      title,
      author_name: String(body.author_name ?? ''),
      cover_image: body.cover_image || picture(600, 800, title),
      is_short: Number(body.is_short) === 1 ? 1 : 0,
      gender: String(body.gender ?? ''),
      idea: String(body.idea ?? ''),
      outline: '',
      template_id: Number(body.template_id) || 0,
      template_data: asJsonText(body.template_data),
      created_at: timeText(),
      ...emptyStoryParts,
      ...storyPartsIn(body),
    })
    const castOf = (type: string) =>
      (body[`${type}s`] ?? []).map((character: object) => ({ ...character, type }))
    saveCharacters(call, novel.id, [...castOf('protagonist'), ...castOf('supporting')])
    return ok({ id: novel.id, novel_id: novel.id }, '创建成功')
  },

  update: (call) => {
    const { body } = call
    const novel = novelOf(call, body.id)
    if ('title' in body) novel.title = required(body.title, '请输入小说名称')
    for (const field of ['idea', 'outline', 'gender', 'author_name'] as const)
      if (field in body) novel[field] = String(body[field] ?? '')
    if ('template_data' in body) novel.template_data = asJsonText(body.template_data)
    return ok(undefined, '保存成功')
  },

  update_cover: async (call) => {
    const { store, body } = call
    const novel = novelOf(call, body.id)
    if (body.cover_image instanceof File) {
      const { type, bytes } = await pictureIn(body.cover_image)
      novel.cover_image = keepPicture(store, type, bytes)
    } else novel.cover_image = required(body.cover_image, '请选择封面')
    return ok({ cover_image: novel.cover_image }, '封面修改成功')
  },

  delete: (call) => {
    const { store } = call
    const { id } = novelOf(call, call.query.id)
    for (const table of [store.chapters, store.volumes, store.foreshadows, store.characters])
      for (const row of rowsOf<{ id: number; novel_id: number }>(table))
        if (row.novel_id === id) delete table[row.id]
    delete store.novels[id]
    return ok(undefined, '删除成功')
  },

  get_selected_novels: (call) => {
    const works = worksOf(call)
    const chosen = call.store.showcases[call.user.id] ?? []
    return ok(chosen.flatMap((id) => works.find((work) => work.id === id) ?? []))
  },

  save_selected_novels: (call) => {
    const ids: unknown[] = Array.isArray(call.body.novel_ids) ? call.body.novel_ids : []
    call.store.showcases[call.user.id] = ids.map((id) => novelOf(call, id).id)
    return ok(undefined, '保存成功')
  },

  audit_texts: withoutLogin(({ body }) => {
    const texts: unknown[] = Array.isArray(body.texts) ? body.texts : []
    const advertised = texts.map(String).find((text) => /加微信|刷单|代写论文/.test(text))
    const verdict = { pass: !advertised, rejected: false, violation: Boolean(advertised) }
    if (!advertised) return ok(verdict)
    return { code: 'violation', msg: '内容不合规', data: { ...verdict, detail: '包含广告引流内容' } }
  }),

  auto_select_template: (call) => {
    const { template, template_data } = chooseTemplate(call)
    return ok({ ...template, template_data })
  },

  auto_select_template_stream: (call) => {
    const { template, template_fields, template_data } = chooseTemplate(call)
    return streamReply(call, [
      thinkingPause(call),
      { template: { ...template, template_fields, template_data } },
      { template_fields },
      { template_data: JSON.stringify(template_data) },
      { done: true },
    ])
  },

  generate_title_stream: (call) => {
    const title = titles[call.store.templateTurn++ % titles.length]
    return streamReply(call, [...contentEvents(title, 2), { done: true }])
  },

  get_characters: (call) => {
    const { id } = novelOf(call, call.query.novel_id)
    const own = rowsOf(call.store.characters).filter(({ novel_id }) => novel_id === id)
    const ofType = (type: string) => own.filter((character) => character.type === type)
    return ok({ protagonists: ofType('protagonist'), supportings: ofType('supporting') })
  },

  ...novelOutline,
  ...shortStory,
}

/** Returns the user's works as lists show them, the newest first. */
function worksOf({ store, user }: Call) {
  const chapters = groupRows(rowsOf(store.chapters), (chapter) => chapter.novel_id)
  return rowsOf(store.novels)
    .filter((novel) => novel.user_id === user.id)
    .sort((one, other) => other.created_at.localeCompare(one.created_at) || other.id - one.id)
    .map((novel) => novelListEntry(novel, chapters.get(novel.id) ?? [], store.templates[novel.template_id]))
}

function novelListEntry(
  novel: NovelRow,
  chapters: ChapterRow[],
  template?: { category: string; sub_category: string },
) {
  return {
    ...novel,
    outline: undefined,
    template_data: undefined,
    content: undefined,
    chapter_count: chapters.length,
    total_words: chapters.reduce((sum, chapter) => sum + chapter.word_count, countWords(novel.content)),
    last_chapter_title: chapters.at(-1)?.chapter_title ?? '',
    template_category: template?.category ?? '',
    template_subcategory: template?.sub_category ?? '',
  }
}

const asJsonText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value ?? {}))
