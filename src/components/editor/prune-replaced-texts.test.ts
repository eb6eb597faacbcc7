import { beforeEach, expect, it, vi } from 'vitest'
import type { CoverDraft } from '@/components/cover/useCoverEditor'
import { createUnsavedBackup } from '@/composables/useUnsavedBackup'
import { appBridge } from '@/platform/app-bridge'
import { setStorage } from '@/platform/storage'
import { PageCache } from '@/shell/page-cache'
import { pruneReplacedTexts } from './prune-replaced-texts'
import type { Draft } from './useDraft'

beforeEach(() => {
  localStorage.clear()
  appBridge.keepCopy = vi.fn()
})

it('the old versions of a text that the editor keeps are deleted after a hundred other works were opened, but unsaved texts stay', () => {
  const held = { text: '旧文', intel: null }
  const draft = (id: string) => createUnsavedBackup<object>('draft', id, () => null)
  // `discard` deletes the stored draft of a work, and stores the given draft instead.
  draft('replaced').discard({ current: null, setAside: [held] })
  draft('unsaved').discard({ current: held, setAside: [held] })
  // While AI writes a new text, the user's own text is moved to `setAside`, the list of replaced texts. If the page
  // is closed then, the list has the only copy of the unsaved text `own`, which must be kept.
  const own = { text: '未存', intel: null }
  draft('writing').discard({ current: null, setAside: [own, held], wasWriting: true })
  const open = (works: number) => {
    for (let id = 0; id < works; id++) pruneReplacedTexts('draft', `${id}`)
  }
  pruneReplacedTexts('draft', 'replaced')
  pruneReplacedTexts('draft', 'unsaved')
  pruneReplacedTexts('draft', 'writing')
  open(97)
  open(97)
  expect(draft('replaced').read()).toMatchObject({ setAside: [held] })
  open(100)
  expect(draft('replaced').read()).toBeNull()
  expect(draft('unsaved').read()).toMatchObject({ current: held, setAside: [] })
  expect(draft('writing').read()).toMatchObject({ setAside: [own] })
})

it('if the storage of the device is full, caches are deleted first, then photos, then the old versions of texts that the editor keeps', () => {
  const long = '字'.repeat(1000)
  const cache = new PageCache('articles')
  const cover = createUnsavedBackup<CoverDraft>('story_cover', '1', () => null)
  const kinds = ['world_chapter_draft', 'story_draft', 'chapter_draft']
  const drafts = kinds.map((kind) => createUnsavedBackup<Draft<null>>(kind, '1', () => null))
  const covers = { ai: { image: 'paid.jpg', isOwn: false }, upload: { image: long, isOwn: true } }
  const unsaved = { text: '未存', intel: null }
  const draft = { current: unsaved, setAside: [{ text: long, intel: null }], wasWriting: false }
  const left = () => [
    cache.get('list') !== null,
    Boolean(cover.read()?.covers.upload),
    ...drafts.map((kept) => kept.read()?.setAside.length === 1),
  ]

  ;[...drafts].reverse().forEach((kept) => kept.discard(draft))
  kinds.forEach((kind) => pruneReplacedTexts(kind, '1'))
  cover.discard({ mode: 'upload', covers })
  cache.set('list', long)
  for (let size = 2 ** 22; size >= 1; size /= 2)
    try {
      localStorage.filler = (localStorage.filler ?? '') + '占'.repeat(size)
    } catch {
      // This size no longer fits into the storage, but a smaller one may.
    }

  expect(cache.set('other', long)).toBe(false)
  expect(() => setStorage('order', '单'.repeat(10_000))).toThrow()
  expect(left()).toEqual([true, true, true, true, true])
  for (let gone = 1; gone <= 5; gone++) {
    setStorage('order', '单'.repeat(gone * 1000))
    expect(left()).toEqual([1, 2, 3, 4, 5].map((turn) => turn > gone))
  }
  expect(appBridge.keepCopy).toHaveBeenCalledWith('articles_list', null)
  expect(cover.read()?.covers).toEqual({ ai: covers.ai })
  drafts.forEach((kept) => expect(kept.read()?.current).toEqual(unsaved))

  const typed = { text: '未存，又写了一句', intel: null }
  drafts[0]!.discard({ ...draft, current: typed })
  expect(drafts[0]!.read()).toMatchObject({ current: typed, setAside: [] })
})
