import { describe, expect, it } from 'vitest'
import { countWords, useEditorText, type EditorText } from './useEditorText'

const findings = { character_result: {} }

function opened(stored = '旧文') {
  const chapter = useEditorText<object>()
  chapter.load(stored)
  return chapter
}
/** Of a run whose price was agreed to. */
function sentRun(chapter: EditorText<object>) {
  const run = chapter.beginRun()
  run.startWriting()
  return run
}
const stateOf = (chapter: EditorText<object>) => ({
  text: chapter.editorText.value,
  unsaved: chapter.hasUnsavedChanges.value,
  intel: chapter.pendingIntel.value,
})

it('counts everything but white space', () => {
  expect(countWords('  三个字\n\u3000两字 ')).toBe(5)
  expect(countWords('𠮷')).toBe(2)
})

describe('a run', () => {
  it('that finishes leaves an unsaved text with its findings, sent once', () => {
    const chapter = opened()
    const run = sentRun(chapter)
    run.add('新')
    run.finish('新文', findings)
    expect(stateOf(chapter)).toEqual({ text: '新文', unsaved: true, intel: findings })

    chapter.markSaved(chapter.textToSave()!)
    expect(stateOf(chapter)).toEqual({ text: '新文', unsaved: false, intel: null })
    expect(chapter.textToSave()!.intel).toBeNull()
  })

  it.each([
    { arrived: '', replacing: false, text: '旧文', why: 'nothing arrived' },
    { arrived: ' \n', replacing: false, text: '旧文', why: 'only blanks arrived' },
    { arrived: '半', replacing: false, text: '半', why: 'a part arrived' },
    { arrived: '半', replacing: true, text: '旧文', why: 'it followed advice' },
  ])('that fails when $why shows $text', ({ arrived, replacing, text }) => {
    const chapter = opened()
    const run = sentRun(chapter)
    run.add(arrived)
    run.fail({ replacing })
    expect(stateOf(chapter)).toEqual({ text, unsaved: text !== '旧文', intel: null })
  })

  it('takes findings along with the text they belong to', () => {
    const chapter = opened()
    chapter.restoreVersion('改过的', findings)
    const first = sentRun(chapter)
    first.fail({ replacing: false })
    expect(stateOf(chapter)).toEqual({ text: '改过的', unsaved: true, intel: findings })

    const second = sentRun(chapter)
    second.add('半截')
    second.fail({ replacing: false })
    expect(stateOf(chapter)).toEqual({ text: '半截', unsaved: true, intel: null })
  })

  it('changes nothing before its price was agreed to', () => {
    const chapter = opened()
    chapter.editorText.value = '改过'
    const run = chapter.beginRun()
    expect(stateOf(chapter).text).toBe('改过')
    expect(chapter.textToSave()?.text).toBe('改过')
    expect(run.fail({ replacing: false })).toBe(false)
    expect([stateOf(chapter).text, chapter.replacedTexts.value]).toEqual(['改过', []])
  })

  it('cannot be saved over the chapter before its first piece, and what is saved then stays saved', () => {
    const chapter = opened()
    const run = sentRun(chapter)
    expect(chapter.textToSave()).toBeNull()
    run.add('半')
    chapter.markSaved(chapter.textToSave()!)
    run.fail({ replacing: false })
    expect(chapter.hasUnsavedChanges.value).toBe(false)
  })
})

it('keeps what is typed, and what is found, during a slow save for the next one', () => {
  const chapter = opened()
  chapter.editorText.value = '改一'
  const taken = chapter.textToSave()!
  chapter.editorText.value = '改一二'
  chapter.markSaved(taken)
  expect(chapter.hasUnsavedChanges.value).toBe(true)

  const second = chapter.textToSave()!
  chapter.restoreVersion('重写', findings)
  chapter.markSaved(second)
  expect(chapter.pendingIntel.value).toBe(findings)
})

it('what a sync found stays with its text, whichever way that comes back, until it is saved', () => {
  const chapter = opened()
  chapter.syncedIntel.value = findings
  const found = (text: string) => {
    chapter.restoreVersion(text)
    return chapter.syncedIntel.value
  }
  expect([found('别稿'), found('旧文')]).toEqual([null, findings])
  const taken = chapter.textToSave(findings)!
  expect(found('别稿')).toBeNull()
  chapter.markSaved(taken)
  expect(found('旧文')).toBeNull()
})

const asideTexts = (chapter: EditorText<object>) => chapter.replacedTexts.value.map(({ text }) => text)

it.each<[string, (chapter: EditorText<object>) => void]>([
  ['a run', (chapter) => sentRun(chapter).finish('新文')],
  ['a version', (chapter) => chapter.restoreVersion('新文')],
  ['a version that the service has stored already', (chapter) => chapter.restoreStoredVersion('新文')],
  ['a draft', (chapter) => chapter.restoreText({ text: '新文', intel: null })],
  ['an empty page', (chapter) => chapter.clearForWriting()],
])('a saved text is kept when %s takes its place', (_what, replace) => {
  const chapter = opened()
  replace(chapter)
  expect(asideTexts(chapter)).toEqual(['旧文'])
})

it('keeps the five texts that were replaced last, none twice', () => {
  const chapter = opened('一')
  const take = (text: string) => chapter.restoreText({ text, intel: null })
  for (const text of ['二', '三', '一', '四', '五']) take(text)
  expect(asideTexts(chapter)).toEqual(['四', '一', '三', '二'])
  for (const text of ['六', '七']) take(text)
  expect(asideTexts(chapter)).toEqual(['六', '五', '四', '一', '三'])
})

it('sets aside what nobody else has, and gives each text back with its findings', () => {
  const chapter = opened()
  chapter.editorText.value = '手写'
  sentRun(chapter).finish('生成一', findings)
  sentRun(chapter).finish('生成二', {})
  expect(asideTexts(chapter)).toEqual(['手写'])

  chapter.editorText.value = '生成二，改过'
  const run = sentRun(chapter)
  expect(asideTexts(chapter)).toEqual(['生成二，改过', '手写'])
  run.fail({ replacing: false })
  expect(asideTexts(chapter)).toEqual(['手写'])

  chapter.restoreText(chapter.replacedTexts.value[0]!)
  expect(chapter.editorText.value).toBe('手写')
  chapter.restoreText(chapter.replacedTexts.value[0]!)
  expect(stateOf(chapter)).toEqual({ text: '生成二，改过', unsaved: true, intel: {} })
})

it('a text from elsewhere counts as typed, and findings go on waiting', () => {
  const chapter = opened('')
  chapter.restoreVersion('重写', findings)
  chapter.write('重写，改过\r\n')
  expect(stateOf(chapter)).toEqual({ text: '重写，改过\n', unsaved: true, intel: findings })
})

it('an emptied editor stays open; an empty chapter has none until its author asks', () => {
  const chapter = opened('')
  expect(chapter.editorOpen.value).toBe(false)
  chapter.editorOpen.value = true
  expect(chapter.hasUnsavedChanges.value).toBe(false)
  chapter.editorText.value = '字'
  chapter.editorText.value = ''
  expect(chapter.editorOpen.value).toBe(true)
})
