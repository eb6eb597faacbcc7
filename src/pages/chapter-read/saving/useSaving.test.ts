import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import { showToast } from '@/platform/dialogs'
import type { ChapterState } from '../useChapter'
import { useChapterText } from '../useChapterText'
import { useSaving } from './useSaving'

vi.mock('@/platform/dialogs', async (load) => ({
  ...(await load<object>()),
  showModal: vi.fn(async () => ({ confirm: true, cancel: false })),
  showToast: vi.fn(),
}))

it('if the user confirms that a chapter is to be saved and leaves the page at once, the chapter is saved all the same, and a message says so', async () => {
  const save = vi.spyOn(api, 'saveChapterTextInBackground').mockResolvedValue({ code: 200 })
  const text = useChapterText()
  text.typeText('手写')
  let bringVolumes!: (areSome: boolean) => void
  const mayHaveVolumes = vi.fn(() => new Promise<boolean>((resolve) => (bringVolumes = resolve)))
  const chapter = { chapter: ref({ id: 3 }), volumes: { mayHaveVolumes } } as unknown as ChapterState
  const options = { pickVolume: vi.fn(), onSaved: vi.fn(), leavePage: vi.fn() }
  const page = effectScope()
  const { saving, openSaveConfirm } = page.run(() => useSaving(chapter, text, options))!

  const saved = openSaveConfirm()
  await vi.waitFor(() => expect(mayHaveVolumes).toHaveBeenCalled())
  // While `saving` is true, the page does not discard the text of a user who leaves.
  expect(saving.value).toBe(true)
  page.stop()
  bringVolumes(true)
  await saved
  expect(save).toHaveBeenCalledWith(expect.objectContaining({ chapter_id: 3, content: '手写' }))
  expect(options.pickVolume).not.toHaveBeenCalled()
  expect(showToast).toHaveBeenCalledWith({ title: '保存成功', icon: 'success' })
})
