import { effectScope } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { BookAnalysisRow } from '@/api/records/book-analysis'
import { failureOf } from '@/api/request-client'
import { openDialogs, type OpenModal } from '@/platform/dialogs'
import type { Records } from '../records/useRecords'
import { useAnalysis } from './useAnalysis'
import type { Inputs } from './useInputs'

vi.mock('./tell-failed-analysis', () => ({ tellFailedAnalysis: vi.fn() }))
beforeEach(() => localStorage.clear())

it('what was found in another text does not pass for an analysis without an answer', async () => {
  const rows: BookAnalysisRow[] = []
  vi.spyOn(api, 'getBookAnalysisHistory').mockImplementation(async () => ({
    code: 200,
    data: { list: rows },
  }))
  const send = vi.spyOn(api, 'analyzeScene')
  const scene = { method: 'paste', text: '', dimension: 'opening' }
  const records = { history: { value: { value: [] } }, show: vi.fn(), openAnalysisRecord: vi.fn() }
  const inputs = { scene, book: {}, settle: vi.fn() } as unknown as Inputs
  const { runSceneAnalysis } = effectScope().run(() => useAnalysis(inputs, records as unknown as Records))!
  const analyse = (text: string) => {
    scene.text = text.repeat(100)
    return runSceneAnalysis()
  }

  send.mockRejectedValueOnce(failureOf({ message: 'HTTP 504', isUnanswered: true }))
  await analyse('雨')
  rows.push({ id: 7, analysis_type: 'scene' })
  send.mockResolvedValueOnce({ code: 200, data: { log_id: 7, result: {} } })
  await analyse('雪')
  expect(records.show).toHaveBeenCalledOnce()

  const again = analyse('雨')
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  ;(openDialogs[0] as unknown as OpenModal).answer({ confirm: false, cancel: true })
  await again
  expect(records.openAnalysisRecord).not.toHaveBeenCalled()
  expect(send).toHaveBeenCalledTimes(2)
})
