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

/** Opens a page after a restart of the app: all that is left is what was stored on the device. */
async function openPage(storeAs?: string) {
  vi.resetModules()
  const { useSheetDraft } = await import('./useSheetDraft')
  const { useTextDraft } = await import('./useTextDraft')
  const isOpen = ref(false)
  const stored = reactive({ id: 1, scene: '长安', plot: '寻剑' })
  const scope = effectScope()
  const page = scope.run(() => ({
    comment: useTextDraft('comment', () => stored.id),
    sheet: useSheetDraft({
      isOpen: () => isOpen.value,
      savedValues: () => ({ scene: stored.scene, plot: stored.plot }),
      subject: () => stored.id,
      onClose: () => (isOpen.value = false),
      storeAs,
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

/** Opens a page as a guest, after user 1 has left the draft 灯还亮着 there and signed out. */
async function openPageAsGuest() {
  logIn(1)
  const { comment } = await openPage()
  comment.text.value = '灯还亮着'
  await pause()
  clearLogin()
  return openPage()
}

it('a sheet stores the typed text on the device only with the option `storeAs`, and deletes it when the user discards it', async () => {
  logIn(1)
  for (const keeps of [undefined, 'outline']) {
    const { sheet, openSheet } = await openPage(keeps)
    await openSheet()
    sheet.draft.value.scene = '夜雨'
    await pause()
    expect(onDevice().includes('夜雨')).toBe(Boolean(keeps))
    sheet.close()
    await pause()
    expect(onDevice().includes('夜雨')).toBe(Boolean(keeps))
    await openSheet()
    expect(sheet.draft.value.scene).toBe('夜雨')
    sheet.draft.value.scene = ' '
    sheet.close()
    expect(onDevice()).not.toContain('夜雨')
    await openSheet()
    expect(sheet.draft.value.scene).toBe('长安')

    sheet.draft.value.scene = '夜雨'
    await pause()
    sheet.discard()
    expect(onDevice()).not.toContain('夜雨')
  }
})

it('after a restart of the app, a sheet shows the text that the user had typed, and the newest saved values in the fields that the user had not changed', async () => {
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

it('a draft belongs to the user who was signed in when the page opened', async () => {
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

it('the draft of a guest survives a login, but is never stored on the device', async () => {
  const { comment } = await openPage()
  comment.text.value = '灯还亮着'
  logIn(1)
  await pause()
  expect(comment.text.value).toBe('灯还亮着')
  expect(onDevice()).not.toContain('灯还亮着')
})

it('if a guest signs in on an open page, the page shows the draft of this user and stores changes to it', async () => {
  const { comment } = await openPageAsGuest()
  expect(comment.text.value).toBe('')

  logIn(1)
  const { emitAppEvent } = await import('@/platform/events')
  emitAppEvent('loginSuccess')
  expect(comment.text.value).toBe('灯还亮着')
  comment.text.value += '，雨停了'
  await pause()
  expect((await openPage()).comment.text.value).toBe('灯还亮着，雨停了')
})

it.each([
  ['sends it', undefined],
  ['corrects it before sending it', '雨停了。'],
])(
  'if a guest writes a comment, signs in and %s, an earlier draft of this user is kept',
  async (_, correction) => {
    const { comment } = await openPageAsGuest()
    comment.text.value = '雨停了'

    logIn(1)
    const { emitAppEvent } = await import('@/platform/events')
    emitAppEvent('loginSuccess')
    if (correction) comment.text.value = correction
    await comment.send(async () => true)
    expect(comment.text.value).toBe('灯还亮着')
  },
)

it('if a guest registers and returns to the open page, changes to the draft are stored', async () => {
  const { comment } = await openPage()
  comment.text.value = '灯还亮着'
  logIn(1)
  comment.text.value += '，雨停了'
  await pause()
  expect((await openPage()).comment.text.value).toBe('灯还亮着，雨停了')
})

it.each([
  ['is deleted if the service accepts it', true, '灯还亮着', ''],
  ['is kept if the service refuses it', false, '灯还亮着', '灯还亮着'],
  ['is kept if the user has changed it after sending', true, '灯灭了', '灯灭了'],
])('a draft that was sent just before its page closed %s', async (_, isAccepted, typed, expected) => {
  logIn(1)
  const { comment, stored, sheet, openSheet, close } = await openPage('outline')
  comment.text.value = '灯还亮着'
  await openSheet()
  sheet.draft.value.scene = '灯还亮着'
  await pause()
  let answer!: (isAccepted: boolean) => void
  const answered = new Promise<boolean>((resolve) => (answer = resolve))
  const sent = [comment.send(() => answered), sheet.send(() => answered)]
  comment.text.value = typed
  sheet.draft.value.scene = typed
  await nextTick()
  sheet.close()
  stored.id = 2
  comment.text.value = '另一句'
  close()
  answer(isAccepted)
  await Promise.all(sent)
  await pause()

  const page = await openPage('outline')
  await page.openSheet()
  expect(page.comment.text.value).toBe(expected)
  expect(page.sheet.draft.value.scene).toBe(expected || '长安')
  page.stored.id = 2
  expect(page.comment.text.value).toBe('另一句')
})

it('drafts are deleted after 30 days', async () => {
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

it('if the storage of the device is full, a draft still survives a tap outside its sheet', async () => {
  logIn(1)
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError')
  })
  const { sheet, openSheet } = await openPage('outline')
  await openSheet()
  sheet.draft.value.scene = '夜雨'
  sheet.close()
  await pause()
  await openSheet()
  expect(sheet.draft.value.scene).toBe('夜雨')
})

it('a draft is stored at once when the user leaves the app', async () => {
  logIn(1)
  const { comment } = await openPage()
  comment.text.value = '灯还亮着'
  expect(onDevice()).not.toContain('灯还亮着')
  const { setAppVisible } = await import('@/platform/pages')
  setAppVisible(false)
  expect(onDevice()).toContain('灯还亮着')
})
