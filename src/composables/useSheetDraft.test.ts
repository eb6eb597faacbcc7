import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, reactive, ref } from 'vue'
import { showConfirm } from '@/shell/dialogs'
import { useSheetDraft } from './useSheetDraft'

vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn(async () => false) }))

function openSheet() {
  const open = ref(false)
  const stored = reactive({
    id: 1,
    name: '玉佩',
    progress: '第一章出现',
    data: { 境界: '炼气', 门派: '青云' },
  })
  const { draft, sending, ...sheet } = effectScope().run(() =>
    useSheetDraft({
      isOpen: () => open.value,
      savedValues: () => ({ name: stored.name, progress: stored.progress, data: { ...stored.data } }),
      subject: () => stored.id,
      offersNewerText: true,
    }),
  )!
  /** Some parents hide the sheet only after `close` or `discard` has returned. */
  const hideAfter = (leave: () => void) => () => {
    leave()
    open.value = false
  }
  const [close, discard] = [hideAfter(sheet.close), hideAfter(sheet.discard)]
  const show = async () => {
    open.value = true
    await nextTick()
  }
  return { stored, draft, sending, send: sheet.send, close, discard, show }
}

test('a sheet that was closed without changes shows the newest stored values when it opens again', async () => {
  const { stored, draft, close, show } = openSheet()
  await show()
  close()
  await nextTick()
  stored.progress = '第十章再现'
  await show()
  expect(draft.value.progress).toBe('第十章再现')
})

test('after a sheet was closed, the fields that the user has changed are restored when it is opened again for the same item, until the user discards them', async () => {
  const { stored, draft, close, discard, show } = openSheet()
  await show()
  draft.value.name = '碎玉'
  draft.value.data.境界 = '筑基'
  close()
  await nextTick()
  Object.assign(stored, { progress: '第十章再现', data: { 境界: '炼气', 门派: '归云' } })

  stored.id = 2
  await show()
  expect(draft.value.name).toBe('玉佩')
  discard()
  await nextTick()

  stored.id = 1
  await show()
  expect(draft.value).toEqual({
    name: '碎玉',
    progress: '第十章再现',
    data: { 境界: '筑基', 门派: '归云' },
  })
  discard()
  await nextTick()
  await show()
  expect(draft.value.name).toBe('玉佩')
})

test.each<[string, unknown, unknown, unknown]>([
  ['a list that the user had emptied is still empty', ['沈渡'], [], []],
  ['a text field that the user had emptied shows its saved text again', '玉佩', '', '玉佩'],
])('when a sheet was closed and is opened again, %s', async (_, stored, emptied, found) => {
  const open = ref(true)
  const { draft, close } = effectScope().run(() =>
    useSheetDraft({ isOpen: () => open.value, savedValues: () => stored }),
  )!
  draft.value = emptied
  close()
  for (const isOpen of [false, true]) {
    open.value = isOpen
    await nextTick()
  }
  expect(draft.value).toEqual(found)
})

test('if the stored values change while a sheet is open, the typed text stays', async () => {
  const { stored, draft, show } = openSheet()
  await show()
  draft.value.name = '碎玉'
  Object.assign(stored, { name: '古玉', progress: '第十章再现' })
  await vi.waitFor(() => expect(draft.value).toMatchObject({ name: '碎玉', progress: '第十章再现' }))
})

test('a draft from an earlier opening hides a text that was saved since only if the user agrees', async () => {
  const { stored, draft, close, show } = openSheet()
  const reopen = async () => {
    close()
    await nextTick()
    await show()
  }
  await show()
  Object.assign(draft.value, { name: '碎玉', progress: '第三章出现' })
  stored.progress = '第一章 出现'
  await reopen()
  expect(showConfirm).not.toHaveBeenCalled()
  for (const [savedElsewhere, isLoadedLate, isAccepted, shown] of [
    ['古玉', false, false, '碎玉'],
    ['古镜', true, true, '古镜'],
  ] as const) {
    vi.mocked(showConfirm).mockResolvedValueOnce(isAccepted)
    if (!isLoadedLate) stored.name = savedElsewhere
    await reopen()
    stored.name = savedElsewhere
    await vi.waitFor(() => expect(draft.value.name).toBe(shown))
    await reopen()
    expect(draft.value).toMatchObject({ name: shown, progress: '第三章出现' })
  }
  expect(showConfirm).toHaveBeenCalledTimes(2)
})

test('a draft that could not be saved is shown without a question, although the service has saved it in a slightly different form', async () => {
  vi.mocked(showConfirm).mockClear()
  const { stored, draft, send, close, show } = openSheet()
  await show()
  draft.value.name = '碎玉。'
  await send(async () => false)
  for (const savedName of ['碎玉', '碎·玉']) {
    close()
    await nextTick()
    stored.name = savedName
    await show()
    expect(draft.value.name).toBe('碎玉。')
  }
  expect(showConfirm).not.toHaveBeenCalled()
})

test.each([
  ['an amount', 'their balance has changed', '88.5', '50', '90.2'],
  ['a text', 'AI has written a new one', '一盏灯', '两盏', '七盏灯'],
])(
  '%s that the user has typed earlier is shown without a question, although %s since',
  async (_what, _change, before, typed, after) => {
    vi.mocked(showConfirm).mockClear()
    const [isOpen, saved] = [ref(true), ref(before)]
    const { draft, close } = effectScope().run(() =>
      useSheetDraft({ isOpen: () => isOpen.value, savedValues: () => saved.value }),
    )!
    draft.value = typed
    close()
    for (const isReopened of [false, true]) {
      isOpen.value = isReopened
      saved.value = after
      await nextTick()
    }
    expect(draft.value).toBe(typed)
    expect(showConfirm).not.toHaveBeenCalled()
  },
)

test('if an item changes elsewhere while the user saves a form about it, both that change and the typed text are kept', async () => {
  const { stored, draft, close, show, send } = openSheet()
  for (const [name, goesOn] of [
    ['碎玉', false],
    ['古玉', true],
  ] as const) {
    await show()
    draft.value.name = name
    const sent = send(async (_, mergeWithStored) => {
      close()
      await nextTick()
      if (goesOn) Object.assign(stored, { id: 2, name: '铜钱' })
      else stored.progress = '第十章再现'
      await show()
      return mergeWithStored()
    })
    expect(await sent).toMatchObject({ name, progress: '第十章再现' })
  }
})

test('two taps send a draft only once, and it is kept if the user discards it before the service refuses it', async () => {
  const { draft, sending, discard, show, send } = openSheet()
  await show()
  draft.value.name = '碎玉'
  let refuse!: (isTaken: false) => void
  const request = vi.fn(() => new Promise<false>((resolve) => (refuse = resolve)))
  const sent = [send(request), send(request)]
  discard()
  await nextTick()
  await show()
  expect(sending.value).toBe(true)
  refuse(false)
  await Promise.all(sent)
  expect(request).toHaveBeenCalledTimes(1)
  expect(sending.value).toBe(false)
  expect(draft.value.name).toBe('碎玉')
})
