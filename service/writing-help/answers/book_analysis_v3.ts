import { ok, pageOf, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { ownedBy } from '../../money/money.ts'
import type { AnalysisRow } from '../rows.ts'
import { analysedBook, analysedScene, ideaByNumber } from '../seed/analyses.ts'

const maxIdeas = 10

export const bookAnalysis: Endpoint = {
  analyze_scene: (call) => {
    const content = required(call.body.content, '小说内容不能为空')
    if (content.length < 100) throw new Refusal('小说内容太短')
    const result = analysedScene(content, String(call.body.analysis_type))
    return storeAnalysis(call, {
      analysis_type: 'scene',
      book_title: call.body.book_title,
      word_cost: 2000,
      result,
    })
  },

  analyze_full: (call) => {
    const book_title = required(call.body.book_title, '请输入书名')
    const result = analysedBook(book_title, required(call.body.book_author, '请输入作者'))
    return storeAnalysis(call, { analysis_type: 'full', book_title, word_cost: 10_000, result })
  },

  get_history_list: ({ store, user, query }) => {
    const { list, total } = pageOf(ownedBy(store.analyses, user), query)
    return ok({ list: list.map((row) => ({ ...row, result: undefined })), total })
  },

  get_history_detail: (call) => ok(analysisOf(call, call.query.id)),

  generate_imitation: (call) => {
    const record = analysisOf(call, call.body.log_id)
    if (record.generate_count >= maxIdeas) throw new Refusal('已达到最大生成次数')
    const generate_count = ++record.generate_count
    return ok({ imitation_thinking: ideaByNumber(generate_count), generate_count })
  },

  save_imitation: (call) => {
    const text = required(call.body.imitation_thinking, '仿写思路不能为空')
    analysisOf(call, call.body.log_id).imitation_thinking = text
    return ok(undefined, '保存成功')
  },
}

function analysisOf({ store, user }: Call, id: unknown) {
  const record = store.analyses[String(id)]
  if (record?.user_id !== user.id) throw new Refusal('拆书记录不存在', 404)
  return record
}

type Analysed = Pick<AnalysisRow, 'analysis_type' | 'book_title' | 'word_cost' | 'result'>

function storeAnalysis({ store, user }: Call, analysed: Analysed) {
  const { id, result } = addRow(store.analyses, {
    ...analysed,
    user_id: user.id,
    created_at: timeText(),
    imitation_thinking: '',
    generate_count: 0,
  })
  return ok({ result, log_id: id }, '分析完成')
}
