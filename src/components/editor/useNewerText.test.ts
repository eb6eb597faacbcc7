import { promiseTimeout } from '@vueuse/core'
import { effectScope, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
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
afterEach(() => void vi.useRealTimers())

const networkError = createApiError({ message: networkText, isReplyLost: true })
const lostReply = () => Promise.reject(networkError)
const noReply = () => new Promise<never>(() => {})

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
      for (let attempt = 1; attempt <= 150; attempt++) {
        editor.typeText(`新文，第${attempt}次`)
        editor.markSaveFailed(editor.dataToSave()!, networkError)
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
    loadText.mockImplementationOnce(lostReply)
    const isOffered = offerNewerText()
    await vi.advanceTimersByTimeAsync(0)
    if (leaves) vi.mocked(onHide).mock.lastCall![0]()
    await vi.advanceTimersByTimeAsync(10_000)
    await isOffered
    expect(showConfirm).toHaveBeenCalledTimes(leaves ? 0 : 1)
  }
  expect(loadText).toHaveBeenCalledTimes(3)
})

it.each(['before', 'during'])(
  'a newer text counts as unsaved if a save that has begun %s its request replaces it on the service',
  async (moment) => {
    const { editor, offerNewerText } = openEditor('平板上的')
    editor.typeText('手机上的')
    const toSave = editor.dataToSave()!
    const startSave = () =>
      saveInOrder('', async () => {
        await promiseTimeout(5)
        editor.markSaved(toSave)
      })
    const earlierSave = moment === 'before' ? startSave() : undefined
    const isOffered = offerNewerText()
    const save = earlierSave ?? startSave()
    vi.mocked(showConfirm).mockImplementationOnce(async () => {
      await save
      return true
    })
    expect(await isOffered).toBe(true)
    expect(editor.editorText.value).toBe('平板上的')
    expect(editor.hasUnsavedChanges.value).toBe(true)
  },
)

/** The user returns to the app. The first requests for the text get `replies`, the later ones get a newer text. */
async function returnToApp(...replies: (() => Promise<never>)[]) {
  vi.useFakeTimers()
  const editor = useEditorText()
  typeAndSave(editor, '旧文')
  const loadText = vi.fn(async () => ({ text: '平板上的', intel: null }))
  for (const reply of replies) loadText.mockImplementationOnce(reply)
  void effectScope().run(() => useNewerText('chapter:1', editor, loadText))!()
  await vi.advanceTimersByTimeAsync(0)
  return { editor, loadText }
}

it.each([
  ['fails', lostReply],
  ['gets no reply', noReply],
])('if the request after a return %s, the next save keeps a newer text in the history', async (_, reply) => {
  const { editor, loadText } = await returnToApp(reply)
  const textsAtSave = async () => editor.replacedTexts.value.map(({ text }) => text)
  for (let save = 1; save <= 2; save++)
    expect(await saveInOrder('chapter:1', textsAtSave)).toEqual(['平板上的'])
  // The second save does not load the text again.
  expect(loadText).toHaveBeenCalledTimes(2)
})

it('a save looks for a newer text for a second at most', async () => {
  await returnToApp(lostReply, noReply)
  const save = vi.fn(async () => {})
  void saveInOrder('chapter:1', save)
  await vi.advanceTimersByTimeAsync(999)
  expect(save).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(save).toHaveBeenCalled()
})

it.each<[string, number, (editor: EditorText) => void]>([
  ['offered soon after that', 1, () => {}],
  [
    'not offered if the user has already restored it from the history',
    0,
    (editor) => {
      editor.restoreText(editor.replacedTexts.value[0]!)
      editor.typeText('平板上的，又一句')
    },
  ],
  ['not offered while AI is writing', 0, (editor) => editor.beginRun().clearForNewText()],
])('a newer text that was loaded before a save is %s', async (_, questionCount, change) => {
  const { editor } = await returnToApp(lostReply)
  await saveInOrder('chapter:1', async () => typeAndSave(editor, '手机上的'))
  change(editor)
  await vi.advanceTimersByTimeAsync(10_000)
  const questions = vi.mocked(showConfirm).mock.calls.filter(([, options]) => options!.isWanted!())
  expect(questions).toHaveLength(questionCount)
})

it('if the user returns twice, and both replies contain newer texts, only the last one is offered', async () => {
  const editor = useEditorText()
  typeAndSave(editor, '旧文')
  let requestCount = 0
  async function loadText() {
    const version = ++requestCount
    await promiseTimeout(version * 5)
    return { text: `平板上的，第${version}稿`, intel: null }
  }
  const offerNewerText = effectScope().run(() => useNewerText('', editor, loadText))!
  vi.mocked(showConfirm).mockResolvedValue(true)
  await Promise.all([offerNewerText(), offerNewerText()])
  expect(showConfirm).toHaveBeenCalledOnce()
  expect(editor.editorText.value).toBe('平板上的，第2稿')
})
