import { effectScope, nextTick, reactive, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clearLogin, storeLogin } from '@/shell/session'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  localStorage.clear()
})

const onDevice = () => JSON.stringify({ ...localStorage })
const logIn = (id: number) => storeLogin(`token ${id}`, { id })

/** A page of an app that was just started, so that it knows only what the device has kept. */
async function openPage(keeps?: string) {
  vi.resetModules()
  const { useSheetDraft } = await import('./useSheetDraft')
  const { useTypedText } = await import('./useTypedText')
  const isOpen = ref(false)
  const stored = reactive({ id: 1, scene: '长安', plot: '寻剑' })
  const scope = effectScope()
  const page = scope.run(() => ({
    comment: useTypedText('comment', () => stored.id),
    sheet: useSheetDraft({
      isOpen: () => isOpen.value,
      stored: () => ({ scene: stored.scene, plot: stored.plot }),
      subject: () => stored.id,
      onClose: () => (isOpen.value = false),
      keeps,
    }),
  }))!
  return {
    stored,
    ...page,
    openSheet: () => nextTick(() => (isOpen.value = true)).then(() => nextTick()),
    close: () => scope.stop(),
  }
}
const pause = () => vi.advanceTimersByTimeAsync(1000)

it('only a sheet that asks for it leaves words on the device, and they go with what is given up', async () => {
  logIn(1)
  for (const keeps of [undefined, 'outline']) {
    const { sheet, openSheet } = await openPage(keeps)
    await openSheet()
    sheet.draft.value.scene = '夜雨'
    await pause()
    expect(onDevice().includes('夜雨')).toBe(Boolean(keeps))
    sheet.close('slip')
    await pause()
    expect(onDevice().includes('夜雨')).toBe(Boolean(keeps))
    await openSheet()
    expect(sheet.draft.value.scene).toBe('夜雨')
    sheet.draft.value.scene = ' '
    sheet.close('slip')
    expect(onDevice()).not.toContain('夜雨')
    await openSheet()
    expect(sheet.draft.value.scene).toBe('长安')

    sheet.draft.value.scene = '夜雨'
    await pause()
    sheet.close('mark')
    expect(onDevice()).not.toContain('夜雨')
  }
})

it('a sheet opened anew shows what was typed, and what has changed elsewhere', async () => {
  logIn(1)
  const before = await openPage('outline')
  await before.openSheet()
  before.sheet.draft.value.scene = '夜雨'
  await pause()

  const { stored, sheet, openSheet } = await openPage('outline')
  Object.assign(stored, { scene: '洛阳', plot: '还剑' })
  await openSheet()
  expect(sheet.draft.value).toEqual({ scene: '夜雨', plot: '还剑' })
})

it('words belong to whoever was signed in when the page opened', async () => {
  logIn(1)
  const { comment, stored } = await openPage()
  clearLogin()
  comment.text.value = '灯还亮着'
  logIn(2)
  stored.id = 2
  comment.text.value = '又一句'
  await pause()
  expect((await openPage()).comment.text.value).toBe('')
  logIn(1)
  expect((await openPage()).comment.text.value).toBe('灯还亮着')
})

it('the words of a guest stay in memory, also through a login', async () => {
  const { comment } = await openPage()
  comment.text.value = '灯还亮着'
  logIn(1)
  await pause()
  expect(comment.text.value).toBe('灯还亮着')
  expect(onDevice()).not.toContain('灯还亮着')
})

it.each([
  ['taken', true, '灯还亮着', ''],
  ['refused', false, '灯还亮着', '灯还亮着'],
  ['taken after more was typed', true, '灯灭了', '灯灭了'],
])('what was sent, and %s after its page had closed', async (_, isTaken, typed, kept) => {
  logIn(1)
  const { comment, stored, sheet, openSheet, close } = await openPage('outline')
  comment.text.value = '灯还亮着'
  await openSheet()
  sheet.draft.value.scene = '灯还亮着'
  await pause()
  let answer!: (isTaken: boolean) => void
  const answered = new Promise<boolean>((resolve) => (answer = resolve))
  const sent = [comment.send(() => answered), sheet.send(() => answered)]
  comment.text.value = typed
  sheet.draft.value.scene = typed
  await nextTick()
  sheet.close('slip')
  stored.id = 2
  comment.text.value = '另一句'
  close()
  answer(isTaken)
  await Promise.all(sent)
  await pause()

  const page = await openPage('outline')
  await page.openSheet()
  expect(page.comment.text.value).toBe(kept)
  expect(page.sheet.draft.value.scene).toBe(kept || '长安')
  page.stored.id = 2
  expect(page.comment.text.value).toBe('另一句')
})

it('words are dropped after 30 days', async () => {
  logIn(1)
  const { comment } = await openPage()
  comment.text.value = '灯还亮着'
  await pause()
  vi.setSystemTime(Date.now() + 29 * 86_400_000)
  expect((await openPage()).comment.text.value).toBe('灯还亮着')
  vi.setSystemTime(Date.now() + 86_400_000)
  await openPage()
  expect(onDevice()).not.toContain('灯还亮着')
})

it('a device without room keeps nothing, and a slip still costs no words', async () => {
  logIn(1)
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError')
  })
  const { sheet, openSheet } = await openPage('outline')
  await openSheet()
  sheet.draft.value.scene = '夜雨'
  sheet.close('slip')
  await pause()
  await openSheet()
  expect(sheet.draft.value.scene).toBe('夜雨')
})

it('words that were typed just now are written when the app is left', async () => {
  logIn(1)
  const { comment } = await openPage()
  comment.text.value = '灯还亮着'
  expect(onDevice()).not.toContain('灯还亮着')
  const { setAppShown } = await import('@/platform/pages')
  setAppShown(false)
  expect(onDevice()).toContain('灯还亮着')
})
