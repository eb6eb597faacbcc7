import { flushPromises } from '@vue/test-utils'
import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import type { GenerationHistoryItem } from '@/api/records/generation'
import type { ShortStory } from '@/api/records/novel'
import { useEditorText } from '@/components/editor/useEditorText'
import { useGenerationHistory } from '@/components/reviews/history/useGenerationHistory'
import { request } from '@/platform/http'
import { storyTextRules } from './story-text-rules'
import { useSaving } from './useSaving'

vi.mock('@/platform/http')
vi.mock('@/platform/dialogs', async (original) => ({
  ...(await original<object>()),
  showModal: async () => ({ confirm: true, cancel: false }),
}))

it('if the user restores a version of a story during a slow save, the service keeps the restored version', async () => {
  let storedText = '旧文'
  let finishSave!: () => void
  const saveArrives = new Promise<void>((resolve) => (finishSave = resolve))
  vi.mocked(request).mockImplementation(async ({ url, data }) => {
    const isRestore = url.includes('restore_generation_version')
    if (!isRestore) await saveArrives
    storedText = isRestore ? '第一版' : (data as { content: string }).content
    return { status: 200, headers: {}, data: { code: 200, data: { content: storedText } } }
  })
  const editor = useEditorText()
  editor.setSavedText(storedText)
  editor.typeText('新文')
  const { saveStoryText, restoreGenerationVersion } = effectScope().run(() => ({
    ...useSaving('3', ref({} as ShortStory), editor),
    ...useGenerationHistory(storyTextRules('3'), editor, editor.restoreStoredVersion),
  }))!

  const save = saveStoryText()
  const restoration = restoreGenerationVersion({ id: 1, generation_no: 1 } as GenerationHistoryItem)
  await flushPromises()
  finishSave()
  await Promise.all([save, restoration])
  expect([storedText, editor.editorText.value]).toEqual(['第一版', '第一版'])
})

const refusal = { status: 200, headers: {}, data: { code: 400, msg: '正文包含敏感内容' } }
it.each([
  ['a save was refused and the user has taken the change back, nothing is', '新文', refusal, '旧文', false],
  [
    'the reply to a save was lost and the user has taken the change back, the text is',
    '新文',
    null,
    '旧文',
    true,
  ],
  ['an emptied story could not be saved, its text is', '', null, '', true],
])('if %s unsaved when the user leaves', async (_, sentText, reply, lastText, isUnsaved) => {
  if (reply) vi.mocked(request).mockResolvedValue(reply)
  else vi.mocked(request).mockRejectedValue(new Error('timeout'))
  const editor = useEditorText()
  editor.setSavedText('旧文')
  editor.typeText(sentText)
  const { saveStoryText } = effectScope().run(() => useSaving('3', ref({} as ShortStory), editor))!
  expect(await saveStoryText()).toBe(false)
  editor.typeText(lastText)
  expect(editor.hasUnsavedChanges.value).toBe(isUnsaved)
})
