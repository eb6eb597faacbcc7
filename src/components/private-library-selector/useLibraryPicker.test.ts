import { effectScope } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/api'
import { showToast } from '@/platform/dialogs'
import { emitAppEvent } from '@/platform/events'
import { publicIdsOf } from '../libraries/library-entries'
import { useLibraryPicker } from './useLibraryPicker'

vi.mock('@/api', () => ({
  api: { getPrivateLibrary: vi.fn(), getMyPublicLibraries: vi.fn(), getPrivateLibraryPresets: vi.fn() },
}))
vi.mock('@/platform/dialogs', () => ({ showToast: vi.fn() }))

const own = {
  scenarios: [{ id: 1, name: '雨夜', content: '桥上' }],
  vocabs: [{ id: 1, name: '市井', content: ['掌柜'] }],
}
const joined = [
  { library_id: 7, category: 'bridge', name: '宫宴', description: '', price: 50 },
  { library_id: 8, category: 'vocabulary', name: '药材', description: '常见药名' },
  { library_id: 9, category: 'other', name: '别的' },
  { library_id: 7, category: 'bridge', name: '宫宴', description: '', price: 50 },
]
const ok = (data: unknown) => ({ code: 200, data }) as any
const newPicker = () => effectScope().run(useLibraryPicker)!
const settled = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  vi.mocked(api.getPrivateLibrary).mockResolvedValue(ok(own))
  vi.mocked(api.getMyPublicLibraries).mockResolvedValue(ok({ list: joined }))
  vi.mocked(api.getPrivateLibraryPresets).mockResolvedValue(ok([]))
})

it('when the user confirms a selection of writing material for AI, material that no longer exists is left out', async () => {
  const picker = newPicker()
  const choice = picker.open({
    public_libraries: [8, 7, 99],
    private_libraries: { scenarios: [{ id: '1' }, { id: 42 }] },
  })
  picker.confirm()
  await settled()
  picker.confirm()
  const selection = (await choice)!
  expect(selection.scenarios).toMatchObject([
    { id: 'public_7', public_library_id: 7, content: '来自公有库', price: 50 },
    { id: 1, content: '桥上' },
  ])
  expect(selection.vocabs).toMatchObject([{ id: 'public_8', content: ['药材'], price: 0 }])
  expect(selection.styles).toEqual([])
  expect(publicIdsOf(selection)).toEqual([7, 8])
})

it('after a new login, lists that had failed to load are loaded, and the preselected entries are selected', async () => {
  const picker = newPicker()
  vi.mocked(api.getMyPublicLibraries).mockRejectedValueOnce(new Error('断'))
  vi.mocked(api.getPrivateLibraryPresets)
    .mockRejectedValueOnce(new Error('断'))
    .mockResolvedValueOnce(ok([{ id: 1, name: '雨夜' }]))
  const choice = picker.open({ public_libraries: [7], private_libraries: { vocabs: [{ id: 1 }] } })
  await settled()
  emitAppEvent('loginSuccess')
  await settled()
  expect(picker.presets.value).toHaveLength(1)
  picker.confirm()
  expect(publicIdsOf((await choice)!)).toHaveLength(1)
  expect((await choice)!.vocabs).toHaveLength(1)
})

it('the selection cannot be confirmed while a list that may contain selected entries has failed to load', async () => {
  const picker = newPicker()
  const refusal = { code: 500, msg: '太忙' } as any
  vi.mocked(api.getMyPublicLibraries).mockResolvedValueOnce(refusal)
  const choice = picker.open({
    public_libraries: [7, 99],
    private_libraries: { scenarios: [{ id: 1 }, { id: 42 }] },
  })
  await settled()
  picker.confirm()
  expect(showToast).toHaveBeenCalledWith('太忙')
  // The private entries were loaded before. They stay in the list although this request is refused.
  vi.mocked(api.getPrivateLibrary).mockResolvedValueOnce(refusal)
  await picker.reload()
  picker.confirm()
  expect((await choice)!.scenarios.map(({ id }) => id)).toEqual(['public_7', 1])
})

it('if the stored selections of writing material fail to load, they are loaded again after the next login', async () => {
  const picker = newPicker()
  vi.mocked(api.getPrivateLibraryPresets)
    .mockRejectedValueOnce(new Error('401'))
    .mockResolvedValueOnce(ok([{ id: 1, name: '雨夜' }]))
  void picker.open()
  await settled()
  emitAppEvent('loginSuccess')
  await settled()
  expect(picker.presets.value).toHaveLength(1)
})

it('when the user taps 跳过 (skip) instead of confirming the selected writing material, AI gets none of it', async () => {
  const picker = newPicker()
  const first = picker.open()
  expect(await picker.open()).toBeNull()
  await settled()
  picker.toggle('scenarios', picker.entries.scenarios[0]!)
  picker.skip()
  expect(await first).toEqual({ scenarios: [], styles: [], vocabs: [], memes: [] })
  const second = picker.open()
  picker.close()
  expect(await second).toBeNull()
})

it('if the lists fail to load when the library picker opens again, the entries loaded before can still be selected', async () => {
  const picker = newPicker()
  void picker.open()
  await settled()
  picker.toggle('vocabs', picker.entries.vocabs[0]!)
  picker.close()
  vi.mocked(api.getPrivateLibrary).mockRejectedValueOnce(new Error('断'))
  vi.mocked(api.getMyPublicLibraries).mockResolvedValueOnce({ code: 500, msg: '太忙' } as any)
  const choice = picker.open()
  await settled()
  for (const entry of picker.entries.scenarios) picker.toggle('scenarios', entry)
  picker.confirm()
  expect(await choice).toMatchObject({ scenarios: [{ id: 'public_7' }, { id: 1 }], vocabs: [] })
})

it('if the lists fail to load when the library picker opens again, a stored selection of the listed entries can be changed and confirmed', async () => {
  const picker = newPicker()
  void picker.open()
  await settled()
  picker.close()
  const config = { public_libraries: [7], private_libraries: { scenarios: [{ id: 1 }] } }
  const openAfterFailure = async () => {
    vi.mocked(api.getPrivateLibrary).mockRejectedValueOnce(new Error('断'))
    vi.mocked(api.getMyPublicLibraries).mockRejectedValueOnce(new Error('断'))
    const choice = picker.open(config)
    await settled()
    picker.toggle('scenarios', own.scenarios[0]!)
    return { choice }
  }
  const first = await openAfterFailure()
  picker.confirm()
  picker.close()
  expect(await first.choice).toMatchObject({ scenarios: [{ id: 'public_7' }] })

  const second = await openAfterFailure()
  await picker.reload()
  picker.confirm()
  expect((await second.choice)!.scenarios.map(({ id }) => id)).toEqual(['public_7'])
})

it('if the user closes the library picker while its lists are loading and opens it again, a late reply to the first request does not replace the newer lists', async () => {
  const picker = newPicker()
  let answerLate!: (reply: unknown) => void
  vi.mocked(api.getPrivateLibrary).mockReturnValueOnce(
    new Promise((resolve) => (answerLate = resolve as never)),
  )
  void picker.open()
  picker.close()
  void picker.open()
  await settled()
  answerLate(ok({ scenarios: [] }))
  await settled()
  expect(picker.entries.scenarios).toHaveLength(2)
  expect(picker.loading.value).toBe(false)
})

it('when the user finds shared writing material in the search and adds it, it is selected at once', async () => {
  const picker = newPicker()
  void picker.open()
  await settled()
  const found = { ...picker.entries.scenarios[0]! }
  picker.addJoined('scenarios', found)
  picker.addJoined('memes', { ...found, id: 'public_10', public_library_id: 10 })
  expect(picker.entries.scenarios).toHaveLength(2)
  expect(picker.selection.value.scenarios).toHaveLength(1)
  expect(picker.selection.value.memes).toHaveLength(1)
  expect(picker.activeKind.value).toBe('memes')
})

it('when the user adds shared writing material before the list of all material has loaded, it is still selected afterwards', async () => {
  const picker = newPicker()
  const meme = { library_id: 10, category: 'meme', name: '热梗' }
  vi.mocked(api.getMyPublicLibraries)
    .mockImplementationOnce(() => settled().then(() => ok({ list: joined })))
    .mockResolvedValueOnce(ok({ list: [...joined, meme] }))
  void picker.open()
  picker.addJoined('memes', { id: 'public_10', public_library_id: 10, name: meme.name, content: [] } as any)
  await settled()
  await settled()
  expect(picker.selection.value.memes).toHaveLength(1)
})

it('an entry stays selected if a reload returns its id as text instead of a number', async () => {
  const picker = newPicker()
  const choice = picker.open({ private_libraries: { scenarios: [{ id: 1 }] } })
  await settled()
  vi.mocked(api.getPrivateLibrary).mockResolvedValue(ok({ scenarios: [{ ...own.scenarios[0], id: '1' }] }))
  await picker.reload()
  picker.confirm()
  expect((await choice)!.scenarios).toMatchObject([{ id: '1' }])
})
