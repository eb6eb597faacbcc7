import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { PlotLine } from '@/api/records/plot-line'
import { usePlotLines } from './usePlotLines'

vi.mock('../page-dialogs', () => ({ askNoticeConfirm: async () => true }))

it('a plot line that is added or deleted during a reload stays added or deleted', async () => {
  let stored: PlotLine[] = []
  const load = vi
    .spyOn(api, 'getPlotLines')
    .mockImplementation(async () => ({ code: 200, data: { branch: stored } }))
  const line = { id: 2, name: '北岸的钟' }
  vi.spyOn(api, 'createPlotLine').mockImplementation(async () => {
    stored = [line]
    return { code: 200, data: line }
  })
  vi.spyOn(api, 'deletePlotLine').mockImplementation(async () => {
    stored = []
    return { code: 200 }
  })
  const { lines, reload, openPlotLineDialog, saveNew, confirmDeletePlotLine } = effectScope().run(() =>
    usePlotLines('1'),
  )!
  await reload()

  async function duringReload(change: () => Promise<unknown>) {
    const before = { code: 200, data: { branch: stored } }
    load.mockImplementationOnce(() => change().then(() => before))
    expect(await reload()).toBe(true)
    return lines.value.branch.map(({ name }) => name)
  }
  void openPlotLineDialog('branch')
  expect(await duringReload(() => saveNew({ name: line.name, description: '' }))).toEqual([line.name])
  expect(await duringReload(() => confirmDeletePlotLine('branch', line))).toEqual([])
})
