import { promiseTimeout } from '@vueuse/core'
import { effectScope, ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { networkText } from '@/api/failure-keywords'
import { createApiError } from '@/api/request-client'
import { onHide } from '@/platform/page-hooks'
import { showConfirm } from '@/shell/dialogs'
import { saveInOrder } from './save-in-order'
import { useEditorText, type EditorText } from './useEditorText'
import { useNewerText } from './useNewerText'

vi.mock('@/platform/page-hooks', () => ({ onHide: vi.fn(), usePage: () => ({ isPageVisible: ref(true) }) }))
vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn(async () => false) }))
beforeEach(() => void vi.clearAllMocks())

const savedText = '灯*灭*了。\n\n\n船也走了。'
const typeAndSave = (editor: EditorText, text: string) => {
  editor.typeText(text)
  editor.markSaved(editor.dataToSave()!)
}

it('a text in which the service has only changed white space and asterisks is not offered', async () => {
  const editor = useEditorText()
  typeAndSave(editor, savedText)
  const loadText = async () => ({ text: '灯 灭 了。\n\n船也走了。\n', intel: null })
  await effectScope().run(() => useNewerText('', editor, loadText))!()
  expect(showConfirm).not.toHaveBeenCalled()
  expect(editor.replacedTexts.value).toEqual([])
})

function openEditor(storedText: string) {
  const editor = useEditorText()
  typeAndSave(editor, '旧文')
  const loadText = async () => ({ text: storedText, intel: null })
  const offerNewerText = effectScope().run(() => useNewerText('', editor, loadText))!
  return { editor, offerNewerText }
}

it.each<[string, string, (editor: EditorText) => void]>([
  [
    'after the reply to restoring an earlier version was lost, the text that was saved before',
    '旧文',
    (editor) => {
      editor.typeText('新文')
      editor.treatAsUnsaved()
    },
  ],
  [
    'if an earlier version was restored into an empty editor, but the reply was lost, this version',
    '历史版本',
    (editor) => {
      typeAndSave(editor, '')
      editor.treatAsUnsaved()
    },
  ],
  [
    'if the service has saved a text, but reported an error, and refused the next text, the saved text',
    '新文',
    (editor) => {
      for (const text of ['新文', '新文，又一句']) {
        editor.typeText(text)
        editor.markSaveFailed(editor.dataToSave()!, { code: 400, msg: '保存失败' })
      }
      editor.typeText('新文，再一句')
    },
  ],
  [
    'if the user tries to save many times without a connection, the text that was saved before',
    '旧文',
    (editor) => {
      for (let attempt = 1; attempt <= 40; attempt++) {
        editor.typeText(`新文，第${attempt}次`)
        editor.markSaveFailed(
          editor.dataToSave()!,
          createApiError({ message: networkText, isReplyLost: true }),
        )
      }
    },
  ],
  [
    'if the user restores a draft while it is still being saved, and types on, the saved text',
    '新文',
    (editor) => {
      editor.restoreText({ text: '新文', intel: null })
      editor.typeText('新文，又一句')
    },
  ],
  [
    'if two texts are saved, but the service stores them in the wrong order, the first one',
    '第一稿',
    (editor) => ['第一稿', '第二稿'].forEach((text) => typeAndSave(editor, text)),
  ],
])('%s is not offered as a newer one', async (_, storedText, change) => {
  const { editor, offerNewerText } = openEditor(storedText)
  change(editor)
  await offerNewerText()
  expect(showConfirm).not.toHaveBeenCalled()
})

it('if the user keeps the older text, it does not count as unsaved, and the newer one is not offered again, even if the user finds it in the history and changes it', async () => {
  const { editor, offerNewerText } = openEditor('平板上的')
  await offerNewerText()
  expect(editor.hasUnsavedChanges.value).toBe(false)
  editor.restoreText(editor.replacedTexts.value[0]!)
  editor.typeText('平板上的，手机上改过')
  await offerNewerText()
  expect(showConfirm).toHaveBeenCalledTimes(1)
})

it('if there is no connection when the user returns, the newer text is offered as soon as there is one, but not while they are away', async () => {
  vi.useFakeTimers()
  const editor = useEditorText()
  typeAndSave(editor, '旧文')
  const loadText = vi.fn(async () => ({ text: '平板上的', intel: null }))
  const offerNewerText = effectScope().run(() => useNewerText('', editor, loadText))!
  for (const leaves of [true, false]) {
    loadText.mockRejectedValueOnce(createApiError({ message: networkText, isReplyLost: true }))
    const isOffered = offerNewerText()
    await vi.advanceTimersByTimeAsync(0)
    if (leaves) vi.mocked(onHide).mock.lastCall![0]()
    await vi.advanceTimersByTimeAsync(10_000)
    await isOffered
    expect(showConfirm).toHaveBeenCalledTimes(leaves ? 0 : 1)
  }
  expect(loadText).toHaveBeenCalledTimes(3)
  vi.useRealTimers()
})

it('if the user saves a text while a newer one is still loading, that one is offered all the same, and is not saved yet', async () => {
  const { editor, offerNewerText } = openEditor('平板上的')
  vi.mocked(showConfirm).mockResolvedValueOnce(true)
  const isOffered = offerNewerText()
  await saveInOrder('', async () => typeAndSave(editor, '手机上的'))
  expect(await isOffered).toBe(true)
  expect(editor.editorText.value).toBe('平板上的')
  expect(editor.hasUnsavedChanges.value).toBe(true)
})

it('if there was no connection when the user returned, each save looks for a newer text for a second at most, until it is found', async () => {
  vi.useFakeTimers()
  const editor = useEditorText()
  typeAndSave(editor, '旧文')
  const loadText = vi.fn(async () => ({ text: '平板上的', intel: null }))
  const offerNewerText = effectScope().run(() => useNewerText('chapter:1', editor, loadText))!
  const lost = createApiError({ message: networkText, isReplyLost: true })
  loadText.mockRejectedValueOnce(lost).mockImplementationOnce(() => new Promise(() => {}))
  void offerNewerText()
  await vi.advanceTimersByTimeAsync(0)

  // The text arrives while a save is running, so it may be outdated. That save fails.
  const failedSave = vi.fn(() => Promise.reject(lost).finally(() => promiseTimeout(20_000)))
  const save = saveInOrder('chapter:1', failedSave).catch(() => {})
  await vi.advanceTimersByTimeAsync(1000)
  expect(failedSave).toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(20_000)
  await save
  const textsAtSave = async () => editor.replacedTexts.value.map(({ text }) => text)
  expect(await saveInOrder('chapter:1', textsAtSave)).toEqual(['平板上的'])
  vi.useRealTimers()
})
