import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { composeProse } from '../../core/prose.ts'
import { rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { countWords } from '../../core/words.ts'
import { changeCredits } from '../../money/money.ts'
import { chapterOf, novelOf } from '../../novels/owned.ts'
import type { ChapterRow } from '../../novels/rows.ts'
import { peopleOf } from '../../novels/seed/novels.ts'
import { versionsOf } from '../../novels/versions.ts'
import type { AssistantJobRow } from '../rows.ts'
import { assistantTexts, researchSources } from '../seed/assistant.ts'

const toolNames: Record<string, string[]> = {
  continue: ['续写'],
  options: ['接下来怎么写'],
  research: ['联网查资料'],
  continuity: ['前后衔接'],
  clue_plan: ['伏笔梳理'],
  proofread: ['纠错'],
  rewrite: ['改写'],
  selection_review: ['审查'],
  short_review: ['节奏体检'],
  short_ending: ['收尾方案'],
}

const fixedPrices: Record<string, number> = { research: 500 }
const isEdit = (tool: string) => ['proofread', 'rewrite'].includes(tool)
const isChargedByLength = (tool: string) => isEdit(tool) || tool === 'continue'

function priceOf({ tool, context = '', max_words, chapter_ids }: Record<string, any>) {
  if (isEdit(tool)) return countWords(context)
  if (tool === 'continue') return Number(max_words)
  return chapter_ids ? chapter_ids.length * 500 : (fixedPrices[tool] ?? 1000)
}

function scopeOf(call: Call): string {
  const { chapter_id, short_novel_id } = { ...call.query, ...call.body }
  if (short_novel_id) return `short:${novelOf(call, short_novel_id).id}`
  return `chapter:${chapterOf(call, chapter_id).id}`
}

function jobOf(call: Call, key: string): AssistantJobRow {
  const job = call.store.assistantJobs[key]
  if (job?.user_id !== call.user.id || job.scope !== scopeOf(call))
    throw new Refusal('任务不存在或已过期', 404)
  return job
}

/** Typing errors that the proofreading tool finds, with their corrections. */
const corrections: [string, string][] = [
  ['很好', '真好'],
  ['再喊', '在喊'],
  ['的走', '地走'],
]

function resultText({ operation, body }: AssistantJobRow) {
  const context = String(body.context ?? '')
  if (operation === 'proofread')
    return corrections.reduce((text, [wrong, right]) => text.replaceAll(wrong, right), context)
  if (operation === 'rewrite') return context.replace(/忽然|慢慢地?|终于/g, '')
  if (operation === 'continue')
    return composeProse(Math.min(Number(body.max_words), 300), context.length, peopleOf(1)).slice(
      0,
      Number(body.max_words),
    )
  return assistantTexts[operation] ?? ''
}

/**
 * Stores the result of a job. The full price was charged at the start, so credits that were not used are refunded.
 */
function finish({ store, user }: Call, job: AssistantJobRow) {
  const text = resultText(job)
  const actual = countWords(text)
  const charged = isChargedByLength(job.operation) ? actual : job.reserved
  changeCredits(store, user, job.reserved - charged, toolNames[job.operation][0], '退回未用完的字包')
  job.state = 'ready'
  job.finished_at = timeText()
  job.result = {
    text,
    billing: { reserved_words: job.reserved, charged_words: charged, actual_words: actual },
    ...(isEdit(job.operation) && { selection: { changed: text !== job.body.context } }),
    ...(job.operation === 'research' && { sources: researchSources }),
  }
  store.assistantJobs[job.key] = job
  return job.result
}

const chapterRecord = ({ id, chapter_num, chapter_title }: ChapterRow) => ({
  id,
  chapter_num,
  title: chapter_title,
})

export const writingWorkbench: Endpoint = {
  quote: (call) => {
    const { store, user, body } = call
    if (!toolNames[body.tool]) throw new Refusal('暂不支持该功能')
    const words = priceOf(body)
    const key = crypto.randomUUID()
    store.assistantJobs[key] = {
      key,
      user_id: user.id,
      scope: scopeOf(call),
      operation: body.tool,
      body,
      reserved: words,
      state: 'quote',
      polls: 0,
      finished_at: '',
    }
    return ok({
      key,
      billing: isChargedByLength(body.tool) ? 'actual' : 'fixed',
      price_words: words,
      balance: user.word_count,
      ...(body.chapter_ids && { chapter_count: body.chapter_ids.length }),
    })
  },

  /**
   * Starts the job that `quote` has created. The `key` identifies this job: if the app sends the same `key` again,
   * the user does not pay again.
   */
  generate: (call) => {
    const { store, user, body } = call
    const job = jobOf(call, body.key)
    if (job.state === 'ready') return ok(job.result)
    if (job.state === 'quote') {
      if (user.word_count < job.reserved) throw new Refusal('字包不足，请购买字包', 402)
      changeCredits(store, user, -job.reserved, toolNames[job.operation][0])
      job.state = 'running'
      job.polls = store.assistantPolls
    }
    if (job.polls > 0) throw new Refusal('正在生成', 202)
    return ok(finish(call, job))
  },

  job_status: (call) => {
    const job = jobOf(call, call.query.key)
    if (job.state === 'running' && job.polls-- <= 1) finish(call, job)
    return ok({ state: job.state, result: job.result })
  },

  chapter: (call) => {
    const scope = scopeOf(call)
    const { store, user } = call
    const finishedJobs = rowsOf(store.assistantJobs).filter(
      (job) => job.scope === scope && job.user_id === user.id && job.state === 'ready',
    )
    const history = finishedJobs.reverse().map(({ key, operation, finished_at, result }) => ({
      ...result,
      quote_key: key,
      operation,
      finished_at,
      result_text: result!.text,
    }))
    // The writing assistant lists older versions of chapters, but not of short stories.
    const drafts = scope.startsWith('chapter:') ? versionsOf(store, scope) : []
    const versions = drafts
      .filter(({ status }) => status === 'completed')
      .slice(-5)
      .reverse()
      .map(({ id, created_at }) => ({ id, created_at }))
    return ok({ history, versions, tools: toolNames })
  },

  chapter_scope: (call) => {
    const current = chapterOf(call, call.query.chapter_id)
    const previous = rowsOf(call.store.chapters).filter(
      ({ novel_id, chapter_num }) => novel_id === current.novel_id && chapter_num < current.chapter_num,
    )
    return ok({ current: chapterRecord(current), previous: previous.reverse().map(chapterRecord) })
  },

  version: (call) => {
    const draft = call.store.generations[call.query.version_id]
    if (draft?.scope !== `chapter:${chapterOf(call, call.query.chapter_id).id}`)
      throw new Refusal('草稿不存在', 404)
    return ok({ body: draft.content })
  },
}
