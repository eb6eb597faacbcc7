import { changeCredits } from '../money/money.ts'
import { portraitCost } from '../characters/portrait-cost.ts'
import { Refusal, type Call, type OpenCall } from './call.ts'
import type { Quote } from './tables.ts'
import { countWords } from './words.ts'

interface Price {
  title: string
  credits: (call: OpenCall) => number
  /** The quote is an estimate: the actual price is only known when the work is done. */
  isEstimate?: boolean
  /**
   * Returns whether the app has to load the price (a quote) before it sends this request. Without this function, a
   * quote is always necessary.
   */
  needsQuote?: (body: Record<string, any>) => boolean
}

const fixed = (title: string, credits: number, more: Partial<Price> = {}): Price => ({
  title,
  credits: () => credits,
  ...more,
})

const estimated = (title: string, credits: number) => fixed(title, credits, { isEstimate: true })

/**
 * Writing a chapter costs 500 credits, plus the prices of the public libraries (material for AI) that it uses.
 * Extracting facts from an existing text costs one credit for each letter.
 */
function chapterPrice({ store, body }: OpenCall) {
  if (body.extract_mode) return countWords(String(body.content ?? ''))
  const libraries: unknown[] = Array.isArray(body.public_library_ids) ? body.public_library_ids : []
  return libraries.reduce<number>((sum, id) => sum + (store.publicLibraries[String(id)]?.price ?? 0), 500)
}

export const mapPrice = 10_000

/**
 * The credits that are reserved for a meeting (AI lets the characters discuss the plot). Unused credits are refunded
 * at the end.
 */
export const meetingPrice = 2000

/**
 * Prices by endpoint file and action. Actions that are not listed are free, or charge the user themselves, such as a
 * chat.
 */
const prices: Record<string, Price> = {
  'novel.php generate_outline_stream': fixed('生成大纲', 2000),
  'novel.php generate_title_stream': fixed('生成书名', 20, { needsQuote: () => false }),
  'novel.php auto_select_template_stream': fixed('生成模板设定', 500, { needsQuote: () => false }),
  'novel.php auto_select_template': fixed('生成模板设定', 500, { needsQuote: () => false }),
  'novel.php generate_background': fixed('生成故事背景', 500),
  'novel.php generate_characters': fixed('生成角色', 500),
  'novel.php generate_plot': fixed('生成故事情节', 1500),
  'novel.php generate_highlights': fixed('生成亮点与简介', 500),
  // A request with `max_words` generates the outline of a new chapter. The app loads a quote (the price) before it
  // sends such a request. Requests without this field need no quote.
  'chapter.php generate_chapter_stream': fixed('生成章节大纲', 500, {
    needsQuote: (body) => 'max_words' in body,
  }),
  'chapter.php generate_content_stream': {
    title: '生成章节正文',
    credits: chapterPrice,
    needsQuote: (body) => Boolean(body.chapter_id) && !body.extract_mode,
  },
  'chapter.php generate_short_story_stream': {
    title: '生成短篇正文',
    credits: ({ body }) => Number(body.target_words) || 20_000,
    needsQuote: () => false,
  },
  'chapter.php sync_chapter_info': estimated('同步章节信息', 2000),
  'chapter_history_api.php ai_review': fixed('AI审稿', 500, { needsQuote: () => false }),
  'chapter_history_api.php ai_compare_versions': fixed('AI智选', 500, { needsQuote: () => false }),
  'short_story_history_api.php ai_review': fixed('AI审稿', 500, { needsQuote: () => false }),
  'short_story_history_api.php ai_compare': fixed('AI智选', 500, { needsQuote: () => false }),
  'book_analysis_v3.php analyze_scene': fixed('场景拆书', 2000, { needsQuote: () => false }),
  'book_analysis_v3.php analyze_full': fixed('全本拆书', 10_000, { needsQuote: () => false }),
  'plot_lines.php recommend_timeline': fixed('推荐线路', 500, { needsQuote: () => false }),
  'character_creator.php ai_generate_name': fixed('生成角色名', 50),
  'character_creator.php ai_generate_profile': fixed('生成角色设定', 50),
  'character_creator.php generate_portrait': {
    title: '生成角色立绘',
    credits: (call) => portraitCost(call).actual_cost,
    needsQuote: () => false,
  },
  'worldview.php generate_text': fixed('生成世界观文案', 2000),
  'worldview.php generate_map': fixed('绘制世界地图', 10_000),
  'image_task.php submit': {
    title: '绘制图片',
    credits: ({ body }) => (body.type === 'map' ? mapPrice : 0),
    needsQuote: () => false,
  },
  'worldview.php generate_continent_name': {
    title: '生成地名与介绍',
    credits: ({ body }) => (body.generate_type === 'desc' ? 50 : 10),
  },
  'worldview.php generate_world_name': fixed('生成世界名', 20),
  'worldview.php generate_story_quest': fixed('生成故事任务', 1500),
  'worldview.php generate_story_name': fixed('生成故事名', 1000),
  'worldview.php generate_story_cover': {
    title: 'AI绘制故事封面',
    credits: ({ body }) => (body.cover_type === 'ai' ? 10_000 : 0),
    needsQuote: () => false,
  },
  'worldview.php regenerate_story_cover': fixed('重新绘制故事封面', 10_000, { needsQuote: () => false }),
  'worldview.php generate_chapter_quest': fixed('生成章节任务', 1500),
  'worldview.php start_character_meeting': estimated('角色会议', meetingPrice),
  'worldview.php start_chapter_meeting': estimated('章节会议', meetingPrice),
  'generate_cover.php ': fixed('AI绘制封面', 10_000, { needsQuote: () => false }),
  // The app loads a quote only if `action` is in the body of the request. If it is in the URL, the service demands no
  // quote. The cover of an existing novel needs no quote either.
  'generate_cover.php ai_generate': fixed('AI绘制封面', 10_000, {
    needsQuote: (body) => body.action === 'ai_generate' && !body.novel_id,
  }),
}

export function quote(call: Call) {
  const { store, user, body } = call
  const { file, action, body: text } = body as Quote
  const price = prices[`${file} ${action}`]
  if (!price) throw new Refusal('该操作无需报价')
  const credits = price.credits({ ...call, body: JSON.parse(text || '{}') })
  const proof = crypto.randomUUID()
  store.quotes[proof] = { user_id: user.id, file, action, body: text, credits }
  return {
    title: price.title,
    variable: Boolean(price.isEstimate),
    words: credits,
    balance: user.word_count,
    proof,
  }
}

/**
 * Returns a function that charges the user for the request, or undefined if the request is free. Refuses the request
 * if the user has too few credits. Some requests are also refused if the app has not loaded a quote for exactly the
 * same request before.
 */
export function prepareCharge(call: OpenCall, file: string, action: string): (() => void) | undefined {
  const price = prices[`${file} ${action}`]
  const { store, user, query, text } = call
  if (!price || !user) return undefined
  let credits = price.credits(call)
  const proof = query.writing_proof
  if (proof || (price.needsQuote ?? (() => true))(call.body)) {
    const quoted = store.quotes[proof ?? '']
    const isSameRequest = quoted?.user_id === user.id && quoted.file === file && quoted.action === action
    if (!isSameRequest || quoted.body !== text) throw new Refusal('报价已失效，请重新确认', 409)
    credits = quoted.credits
  }
  if (user.word_count < credits) throw new Refusal('字数不足，请购买字包', 402, 402)
  return () => {
    changeCredits(store, user, -credits, price.title)
    credits = 0
    if (proof) delete store.quotes[proof]
  }
}
