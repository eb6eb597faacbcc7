import { effectScope } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { BookAnalysisRow } from '@/api/records/book-analysis'
import { createApiError } from '@/api/request-client'
import { dialogQueue, type QueuedModal } from '@/platform/dialogs'
import type { AnalysisRecords } from '../records/useAnalysisRecords'
import { useAnalysis } from './useAnalysis'
import type { Inputs } from './useInputs'

vi.mock('./report-failed-analysis', () => ({ reportFailedAnalysis: vi.fn() }))

const rows: BookAnalysisRow[] = []
const scene = { method: 'paste', text: '', dimension: 'opening' }
const book = { title: '渡口旧账', author: '', platform: '' }
const records = { history: { rows: [], empty: true }, show: vi.fn() }
const shown = () => records.show.mock.calls.map(([{ id }]) => id)

beforeEach(() => {
  localStorage.clear()
  rows.length = 0
  vi.restoreAllMocks()
  records.show.mockReset()
  records.history.empty = true
  vi.spyOn(api, 'getBookAnalysisDetail').mockImplementation(async (id) => ({
    code: 200,
    data: { ...rows.find((row) => row.id === id)!, result: {} },
  }))
  vi.spyOn(api, 'getBookAnalysisHistory').mockImplementation(async () => ({
    code: 200,
    data: { list: rows },
  }))
})

/** Opens the page as after a restart of the app. */
function openPage() {
  const inputs = { scene, book, markAnalysed: vi.fn() } as unknown as Inputs
  const scope = effectScope()
  const analysis = scope.run(() => useAnalysis(inputs, records as unknown as AnalysisRecords))!
  return {
    leave: () => scope.stop(),
    scene(text: string) {
      scene.text = text.repeat(100)
      return analysis.runSceneAnalysis()
    },
    book(author: string) {
      book.author = author
      return analysis.runFullAnalysis()
    },
  }
}

/** Waits for the dialog that asks whether to start the analysis again, and declines. */
async function wait(asked: unknown) {
  await vi.waitFor(() => expect(dialogQueue).toHaveLength(1))
  ;(dialogQueue[0] as unknown as QueuedModal).answer({ confirm: false, cancel: true })
  await asked
}

const lost = createApiError({ message: 'HTTP 504', isReplyLost: true })

it.each([
  ['scene', 'analyzeScene', '雨', '雪'],
  ['book', 'analyzeFull', '陆听潮', '何暮'],
] as const)(
  'if the reply to the analysis of a %s was lost, the user later sees its result, and not that of another analysis',
  async (kind, call, one, other) => {
    const send = vi.spyOn(api, call)
    const analysis_type = kind === 'book' ? 'full' : kind
    const row = (id: number) => ({ id, analysis_type, book_title: book.title })

    send.mockRejectedValueOnce(lost)
    await openPage()[kind](one)
    rows.push(row(7))
    send.mockResolvedValueOnce({ code: 200, data: { log_id: 7, result: {} } })
    await openPage()[kind](other)
    await wait(openPage()[kind](one))
    expect(shown()).toEqual([7])

    rows.unshift(row(8))
    await openPage()[kind](one)
    expect(shown()).toEqual([7, 8])
    expect(send).toHaveBeenCalledTimes(2)
  },
)

it('after a server error, the user is asked before the same book is analysed again', async () => {
  const failed = createApiError({ message: '服务器繁忙', code: 500, response: { status: 500 } })
  const send = vi.spyOn(api, 'analyzeFull').mockRejectedValueOnce(failed)
  await openPage().book('陆听潮')
  await wait(openPage().book('陆听潮'))
  expect(send).toHaveBeenCalledOnce()
})

it('if the replies to the analyses of two scenes were lost and there is only one new result, it is shown for neither scene', async () => {
  const send = vi.spyOn(api, 'analyzeScene').mockRejectedValue(lost)
  await openPage().scene('雨')
  await openPage().scene('雪')
  rows.push({ id: 7, analysis_type: 'scene' })
  await wait(openPage().scene('雪'))
  await wait(openPage().scene('雨'))
  expect(shown()).toEqual([])
  expect(send).toHaveBeenCalledTimes(2)
})

it('analyses that finish after the page was closed are later shown for the right scene, without a new charge', async () => {
  const send = vi.spyOn(api, 'analyzeScene')
  // The user leaves the page before the history has loaded.
  records.history.empty = false
  for (const [text, id] of [
    ['雨', 7],
    ['雪', 8],
  ] as const) {
    const page = openPage()
    send.mockImplementationOnce(async () => {
      page.leave()
      rows.push({ id, analysis_type: 'scene' })
      return { code: 200, data: { log_id: id, result: {} } }
    })
    await page.scene(text)
  }
  vi.mocked(api.getBookAnalysisDetail).mockRejectedValueOnce(lost)
  for (const text of ['雨', '雨', '雪']) await openPage().scene(text)
  expect(shown()).toEqual([7, 8])
  expect(send).toHaveBeenCalledTimes(2)
})

it('if the reply to an analysis is lost after the page was closed, its result is later shown without a new charge', async () => {
  const page = openPage()
  const send = vi.spyOn(api, 'analyzeScene').mockImplementationOnce(async () => {
    page.leave()
    rows.push({ id: 7, analysis_type: 'scene' })
    throw lost
  })
  await page.scene('雨')
  await openPage().scene('雨')
  expect(shown()).toEqual([7])
  expect(send).toHaveBeenCalledOnce()
})
