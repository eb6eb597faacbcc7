import { effectScope, nextTick } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { unsavedBackupKey } from '@/composables/useUnsavedBackup'
import { textToast } from '@/platform/dialogs'
import { onHide } from '@/platform/page-hooks'
import { setStorage } from '@/platform/storage'
import { showConfirm } from '@/shell/dialogs'
import { normalizeChapterText } from './normalize-chapter-text'
import { useDraft } from './useDraft'
import { useEditorText } from './useEditorText'

vi.mock('@/platform/page-hooks', () => ({ onHide: vi.fn() }))
vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn(async () => true) }))
beforeEach(() => {
  vi.clearAllMocks()
  localStorage.clear()
})

/** Opens an editor for a text that is stored on the service. */
function openPage(stored: string, isLocked = false) {
  const text = useEditorText<object>((found) => Object.keys(found).length > 0)
  text.setSavedText(normalizeChapterText(stored))
  const scope = effectScope()
  const draft = scope.run(() => useDraft('draft', '1', text, '是否恢复？', () => isLocked))!
  const hide = vi.mocked(onHide).mock.lastCall![0]
  const close = () => {
    hide()
    scope.stop()
  }
  return { text, draft, close }
}

it.each([
  ['is not offered for restoring if the service has saved it meanwhile', 0, '灯*灭了。\n\n\n船也走了。'],
  ['is offered for restoring if the service has not saved it', 1, '灯*灭了。'],
])('when the editor opens, a text that is kept on the device %s', async (_, questions, stored) => {
  const current = { text: '灯*灭了。\n\n\n船也走了。', intel: null, synced: { character_result: {} } }
  setStorage(unsavedBackupKey('draft', '1'), { current })
  const { text, draft } = openPage(stored)
  await draft.offerRestore()
  expect(showConfirm).toHaveBeenCalledTimes(questions)
  expect(text.syncedIntel.value).toEqual(current.synced)
})

it.each([
  ['is not offered for copying if only a line break at its end is unsaved', 0, '灯灭了。\n'],
  ['is offered for copying if a sentence is unsaved', 1, '灯灭了。\n船走了。'],
])('a locked text %s', async (_, questions, text) => {
  setStorage(unsavedBackupKey('draft', '1'), { current: { text, intel: null } })
  await openPage('灯灭了。', true).draft.offerRestore()
  expect(showConfirm).toHaveBeenCalledTimes(questions)
})

it('the beginning of a text that AI was still writing when the app was closed is not offered, but kept with the text before it', async () => {
  const draftOnDevice = { current: { text: '灯亮' }, setAside: [{ text: '手写' }], wasWriting: true }
  setStorage(unsavedBackupKey('draft', '1'), draftOnDevice)
  const { text, draft } = openPage('旧文')
  await draft.offerRestore()
  expect(showConfirm).not.toHaveBeenCalled()
  expect(text.editorText.value).toBe('旧文')
  expect(text.replacedTexts.value).toMatchObject([{ text: '灯亮' }, { text: '手写' }])
  expect(textToast.value?.text).toContain('生成前未保存的正文也在其中')
})

it('story details that AI has found in a text are kept while the text is locked, even if only a line break is unsaved', async () => {
  const current = { text: '灯灭了。\n', intel: null, synced: { character_result: {} } }
  setStorage(unsavedBackupKey('draft', '1'), { current })
  const locked = openPage('灯灭了。', true)
  await locked.draft.offerRestore()
  locked.close()
  const { text, draft } = openPage('灯灭了。')
  await draft.offerRestore()
  expect(text.syncedIntel.value).toEqual(current.synced)
})

type Page = ReturnType<typeof openPage>
const found = { character_result: {} }
const sync = (synced: object) => (page: Page) => {
  page.text.syncedIntel.value = synced
  page.close()
}
it.each<[string, (page: Page) => void, { questions: number; aside: object[] }]>([
  [
    'the old text from this device can still be restored if AI has found story details in it that are not saved yet',
    sync(found),
    { questions: 0, aside: [{ text: '旧文', synced: found }] },
  ],
  [
    'the old text from this device is not kept if nothing in it is unsaved',
    sync({}),
    { questions: 0, aside: [] },
  ],
  [
    'the app offers to restore unsaved text from this device',
    ({ text, close }) => {
      text.typeText('手写')
      close()
    },
    { questions: 1, aside: [{ text: '新文' }] },
  ],
  [
    'the app does not offer to restore text that was still being saved when the user left the editor on this device',
    ({ text, close }) => {
      text.typeText('手写')
      close()
      text.markSaved(text.dataToSave()!)
    },
    { questions: 0, aside: [] },
  ],
])(
  'when a chapter is opened that was changed on another device, %s',
  async (_, leave, { questions, aside }) => {
    const first = openPage('旧文')
    await first.draft.offerRestore()
    leave(first)
    await nextTick()

    const { text, draft } = openPage('新文')
    await draft.offerRestore()
    expect(showConfirm).toHaveBeenCalledTimes(questions)
    expect(text.replacedTexts.value).toMatchObject(aside)
    expect(text.replacedTexts.value).toHaveLength(aside.length)
  },
)

it('if the user leaves the editor before the chapter has loaded, the app does not offer to restore unsaved text until the next visit', async () => {
  setStorage(unsavedBackupKey('draft', '1'), { current: { text: '手写', intel: null } })
  const left = openPage('旧文')
  left.close()
  await left.draft.offerRestore()
  expect(showConfirm).not.toHaveBeenCalled()
  await openPage('旧文').draft.offerRestore()
  expect(showConfirm).toHaveBeenCalledOnce()
})
