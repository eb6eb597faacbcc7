import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { unsavedKey } from '@/composables/useUnsaved'
import { setStorage } from '@/platform/storage'
import { showConfirm } from '@/shell/dialogs'
import { readStoredText } from './read-stored-text'
import { useDraft } from './useDraft'
import { useEditorText } from './useEditorText'

vi.mock('@/platform/page-hooks', () => ({ onHide: vi.fn() }))
vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn(async () => true) }))

it.each([
  ['that was saved after its page had closed is not', 0, '灯*灭了。\n\n\n船也走了。'],
  ['that was never saved is', 1, '灯*灭了。'],
])('a text on the device %s offered', async (_, questions, stored) => {
  vi.mocked(showConfirm).mockClear()
  const current = { text: '灯*灭了。\n\n\n船也走了。', intel: null, synced: { character_result: {} } }
  setStorage(unsavedKey('draft', '1'), { current })
  const text = useEditorText()
  text.load(readStoredText(stored))
  await effectScope()
    .run(() => useDraft('draft', '1', text, '是否恢复？'))!
    .offer()
  expect(showConfirm).toHaveBeenCalledTimes(questions)
  expect(text.syncedIntel.value).toEqual(current.synced)
})
