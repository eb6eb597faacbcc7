import { describe, expect, it } from 'vitest'
import { countWords, useEditorText, type EditorText } from './useEditorText'

const findings = { character_result: {} }

function opened(stored = '旧文') {
  const chapter = useEditorText<object>()
  chapter.setSavedText(stored)
  return chapter
}
/** Lets AI begin a new text, after the user has accepted the price. */
function sentRun(chapter: EditorText<object>) {
  const run = chapter.beginRun()
  run.clearForNewText()
  return run
}
const stateOf = (chapter: EditorText<object>) => ({
  text: chapter.editorText.value,
  unsaved: chapter.hasUnsavedChanges.value,
  intel: chapter.pendingIntel.value,
})

it('the word count includes all characters except white space', () => {
  expect(countWords('  三个字\n\u3000两字 ')).toBe(5)
  expect(countWords('𠮷')).toBe(2)
})

describe('when AI writes a text', () => {
  it('the new text is unsaved, and the story details that AI has found in it are sent with the next save, but not again with later ones', () => {
    const chapter = opened()
    const run = sentRun(chapter)
    run.add('新')
    run.finish('新文', findings)
    expect(stateOf(chapter)).toEqual({ text: '新文', unsaved: true, intel: findings })

    chapter.markSaved(chapter.dataToSave()!)
    expect(stateOf(chapter)).toEqual({ text: '新文', unsaved: false, intel: null })
    expect(chapter.dataToSave()!.intel).toBeNull()
  })

  it.each([
    ['before any text has arrived, the old text returns', { arrived: '', replacing: false, text: '旧文' }],
    [
      'after sending only white space, the old text returns',
      { arrived: ' \n', replacing: false, text: '旧文' },
    ],
    [
      'halfway through a new text, the part that has arrived stays',
      { arrived: '半', replacing: false, text: '半' },
    ],
    [
      'halfway through improving the old text, the old text returns',
      { arrived: '半', replacing: true, text: '旧文' },
    ],
  ])('if AI fails %s', (_, { arrived, replacing: restoresOldText, text }) => {
    const chapter = opened()
    const run = sentRun(chapter)
    run.add(arrived)
    run.fail({ restoresOldText })
    expect(stateOf(chapter)).toEqual({ text, unsaved: text !== '旧文', intel: null })
  })

  it('if AI fails before any new text has arrived, the old text returns, with the story details (such as new characters) that AI had found in it', () => {
    const chapter = opened()
    chapter.restoreFromHistory('改过的', findings)
    const first = sentRun(chapter)
    first.fail({ restoresOldText: false })
    expect(stateOf(chapter)).toEqual({ text: '改过的', unsaved: true, intel: findings })

    const second = sentRun(chapter)
    second.add('半截')
    second.fail({ restoresOldText: false })
    expect(stateOf(chapter)).toEqual({ text: '半截', unsaved: true, intel: null })
  })

  it('nothing changes until the user accepts the price', () => {
    const chapter = opened()
    chapter.editorText.value = '改过'
    const run = chapter.beginRun()
    expect(stateOf(chapter).text).toBe('改过')
    expect(chapter.dataToSave()?.text).toBe('改过')
    expect(run.fail({ restoresOldText: false })).toBe(false)
    expect([stateOf(chapter).text, chapter.replacedTexts.value]).toEqual(['改过', []])
  })

  it('the text cannot be saved before its first words arrive, and words that were saved stay saved if AI then fails', () => {
    const chapter = opened()
    const run = sentRun(chapter)
    expect(chapter.dataToSave()).toBeNull()
    run.add('半')
    chapter.markSaved(chapter.dataToSave()!)
    run.fail({ restoresOldText: false })
    expect(chapter.hasUnsavedChanges.value).toBe(false)
  })
})

it('text that the user types during a slow save, and story details that AI finds meanwhile, are left for the next save', () => {
  const chapter = opened()
  chapter.editorText.value = '改一'
  const taken = chapter.dataToSave()!
  chapter.editorText.value = '改一二'
  chapter.markSaved(taken)
  expect(chapter.hasUnsavedChanges.value).toBe(true)

  const second = chapter.dataToSave()!
  chapter.restoreFromHistory('重写', findings)
  chapter.markSaved(second)
  expect(chapter.pendingIntel.value).toBe(findings)
})

it('unsaved story details that AI has found in a text return whenever the user restores this text', () => {
  const chapter = opened()
  chapter.syncedIntel.value = findings
  const found = (text: string) => {
    chapter.restoreFromHistory(text)
    return chapter.syncedIntel.value
  }
  expect([found('别稿'), found('旧文')]).toEqual([null, findings])
  const taken = chapter.dataToSave(findings)!
  expect(found('别稿')).toBeNull()
  chapter.markSaved(taken)
  expect(found('旧文')).toBeNull()
})

const asideTexts = (chapter: EditorText<object>) => chapter.replacedTexts.value.map(({ text }) => text)

it.each<[string, (chapter: EditorText<object>) => void]>([
  ['a generated text', (chapter) => sentRun(chapter).finish('新文')],
  ['a version from the history', (chapter) => chapter.restoreFromHistory('新文')],
  ['a version that the service has already stored', (chapter) => chapter.restoreStoredVersion('新文')],
  ['a restored draft', (chapter) => chapter.restoreText({ text: '新文', intel: null })],
  ['an empty page', (chapter) => chapter.clearAndClose()],
])(
  'when a saved text in the editor is replaced by %s, the editor keeps a copy of the old text',
  (_what, replace) => {
    const chapter = opened()
    replace(chapter)
    expect(asideTexts(chapter)).toEqual(['旧文'])
  },
)

it('the editor keeps the last five texts that were replaced, each of them only once', () => {
  const chapter = opened('一')
  const take = (text: string) => chapter.restoreText({ text, intel: null })
  for (const text of ['二', '三', '一', '四', '五']) take(text)
  expect(asideTexts(chapter)).toEqual(['四', '一', '三', '二'])
  for (const text of ['六', '七']) take(text)
  expect(asideTexts(chapter)).toEqual(['六', '五', '四', '一', '三'])
})

it('the editor keeps a copy of a replaced text unless the version history has it, and restoring the copy also restores the story details that AI had found in it', () => {
  const chapter = opened()
  chapter.editorText.value = '手写'
  sentRun(chapter).finish('生成一', findings)
  sentRun(chapter).finish('生成二', {})
  expect(asideTexts(chapter)).toEqual(['手写'])

  chapter.editorText.value = '生成二，改过'
  const run = sentRun(chapter)
  expect(asideTexts(chapter)).toEqual(['生成二，改过', '手写'])
  run.fail({ restoresOldText: false })
  expect(asideTexts(chapter)).toEqual(['手写'])

  chapter.restoreText(chapter.replacedTexts.value[0]!)
  expect(chapter.editorText.value).toBe('手写')
  chapter.restoreText(chapter.replacedTexts.value[0]!)
  expect(stateOf(chapter)).toEqual({ text: '生成二，改过', unsaved: true, intel: {} })
})

it('when the user accepts a text from the writing assistant, unsaved story details that AI has found before, such as new characters, are kept', () => {
  const chapter = opened('')
  chapter.restoreFromHistory('重写', findings)
  chapter.typeText('重写，改过\r\n')
  expect(stateOf(chapter)).toEqual({ text: '重写，改过\n', unsaved: true, intel: findings })
})

it('when the user deletes the whole text of a chapter, the text field stays open', () => {
  const chapter = opened('')
  expect(chapter.editorOpen.value).toBe(false)
  chapter.editorOpen.value = true
  expect(chapter.hasUnsavedChanges.value).toBe(false)
  chapter.editorText.value = '字'
  chapter.editorText.value = ''
  expect(chapter.editorOpen.value).toBe(true)
})
