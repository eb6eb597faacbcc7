import { changeWords } from '../money/money.ts'
import { portraitCost } from '../characters/portrait-cost.ts'
import { Refusal, type Call, type OpenCall } from './call.ts'
import type { Quote } from './tables.ts'
import { countWords } from './words.ts'

interface Price {
  title: string
  words: (call: OpenCall) => number
  /** An estimate that is settled later. */
  variable?: boolean
  /** Which requests come with the proof of a quote; all, when not said. */
  quoted?: (body: Record<string, any>) => boolean
}

const fixed = (title: string, words: number, more: Partial<Price> = {}): Price => ({
  title,
  words: () => words,
  ...more,
})

const estimated = (title: string, words: number) => fixed(title, words, { variable: true })

/** 500 words for the run, and what the public libraries of its materials cost. */
function chapterPrice({ store, body }: OpenCall) {
  if (body.extract_mode) return countWords(String(body.content ?? ''))
  const libraries: unknown[] = Array.isArray(body.public_library_ids) ? body.public_library_ids : []
  return libraries.reduce<number>((sum, id) => sum + (store.publicLibraries[String(id)]?.price ?? 0), 500)
}

export const mapPrice = 10_000

/** Held back until a meeting is over; what it did not use comes back. */
export const meetingPrice = 2000

/** By endpoint file and action; a cover's action may stand in the body. */
const prices: Record<string, Price> = {
  'novel.php generate_outline_stream': fixed('生成大纲', 2000),
  'novel.php generate_title_stream': fixed('生成书名', 20, { quoted: () => false }),
  'novel.php auto_select_template_stream': fixed('生成模板设定', 500, { quoted: () => false }),
  'novel.php auto_select_template': fixed('生成模板设定', 500, { quoted: () => false }),
  'novel.php generate_background': fixed('生成故事背景', 500),
  'novel.php generate_characters': fixed('生成角色', 500),
  'novel.php generate_plot': fixed('生成故事情节', 1500),
  'novel.php generate_highlights': fixed('生成亮点与简介', 500),
  // The chapter page renews an outline without asking for its price; it names only the novel.
  'chapter.php generate_chapter_stream': fixed('生成章节大纲', 500, {
    quoted: (body) => 'max_words' in body,
  }),
  'chapter.php generate_content_stream': {
    title: '生成章节正文',
    words: chapterPrice,
    quoted: (body) => Boolean(body.chapter_id) && !body.extract_mode,
  },
  'chapter.php generate_short_story_stream': {
    title: '生成短篇正文',
    words: ({ body }) => Number(body.target_words) || 20_000,
    quoted: () => false,
  },
  'chapter.php sync_chapter_info': estimated('同步章节信息', 2000),
  'chapter_history_api.php ai_review': fixed('AI审稿', 500, { quoted: () => false }),
  'chapter_history_api.php ai_compare_versions': fixed('AI智选', 500, { quoted: () => false }),
  'short_story_history_api.php ai_review': fixed('AI审稿', 500, { quoted: () => false }),
  'short_story_history_api.php ai_compare': fixed('AI智选', 500, { quoted: () => false }),
  'book_analysis_v3.php analyze_scene': fixed('场景拆书', 2000, { quoted: () => false }),
  'book_analysis_v3.php analyze_full': fixed('全本拆书', 10_000, { quoted: () => false }),
  'plot_lines.php recommend_timeline': fixed('推荐线路', 500, { quoted: () => false }),
  'character_creator.php ai_generate_name': fixed('生成角色名', 50),
  'character_creator.php ai_generate_profile': fixed('生成角色设定', 50),
  'character_creator.php generate_portrait': {
    title: '生成角色立绘',
    words: (call) => portraitCost(call).actual_cost,
    quoted: () => false,
  },
  'worldview.php generate_text': fixed('生成世界观文案', 2000),
  'worldview.php generate_map': fixed('绘制世界地图', 10_000),
  'image_task.php submit': {
    title: '绘制图片',
    words: ({ body }) => (body.type === 'map' ? mapPrice : 0),
    quoted: () => false,
  },
  'worldview.php generate_continent_name': {
    title: '生成地名与介绍',
    words: ({ body }) => (body.generate_type === 'desc' ? 50 : 10),
  },
  'worldview.php generate_world_name': fixed('生成世界名', 20),
  'worldview.php generate_story_quest': fixed('生成故事任务', 1500),
  'worldview.php generate_story_name': fixed('生成故事名', 1000),
  'worldview.php generate_story_cover': {
    title: 'AI绘制故事封面',
    words: ({ body }) => (body.cover_type === 'ai' ? 10_000 : 0),
    quoted: () => false,
  },
  'worldview.php regenerate_story_cover': fixed('重新绘制故事封面', 10_000, { quoted: () => false }),
  'worldview.php generate_chapter_quest': fixed('生成章节任务', 1500),
  'worldview.php start_character_meeting': estimated('角色会议', meetingPrice),
  'worldview.php start_chapter_meeting': estimated('章节会议', meetingPrice),
  'generate_cover.php ': fixed('AI绘制封面', 10_000, { quoted: () => false }),
  // Told in the address instead of the body, the AI cover goes without a quote; so does one for a work that it names.
  'generate_cover.php ai_generate': fixed('AI绘制封面', 10_000, {
    quoted: (body) => body.action === 'ai_generate' && !body.novel_id,
  }),
}

export function quote(call: Call) {
  const { store, user, body } = call
  const { file, action, body: text } = body as Quote
  const price = prices[`${file} ${action}`]
  if (!price) throw new Refusal('该操作无需报价')
  const words = price.words({ ...call, body: JSON.parse(text || '{}') })
  const proof = crypto.randomUUID()
  store.quotes[proof] = { user_id: user.id, file, action, body: text, words }
  return { title: price.title, variable: Boolean(price.variable), words, balance: user.word_count, proof }
}

/**
 * What a request costs, and how it is charged once it has delivered. Refuses a quoted request that comes without its
 * proof or with another body than the quoted one, and any that the balance does not cover.
 */
export function priceOf(call: OpenCall, file: string, action: string): (() => void) | undefined {
  const price = prices[`${file} ${action}`]
  const { store, user, query, text } = call
  if (!price || !user) return undefined
  let words = price.words(call)
  const proof = query.writing_proof
  if (proof || (price.quoted ?? (() => true))(call.body)) {
    const quoted = store.quotes[proof ?? '']
    const isSame = quoted?.user_id === user.id && quoted.file === file && quoted.action === action
    if (!isSame || quoted.body !== text) throw new Refusal('报价已失效，请重新确认', 409)
    words = quoted.words
  }
  if (user.word_count < words) throw new Refusal('字数不足，请购买字包', 402, 402)
  return () => {
    changeWords(store, user, -words, price.title)
    words = 0
    if (proof) delete store.quotes[proof]
  }
}
