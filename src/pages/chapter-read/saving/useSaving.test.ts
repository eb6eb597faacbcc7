import { flushPromises } from '@vue/test-utils'
import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import { createApiError } from '@/api/request-client'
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

/** Opens an editor in which the user has changed the chapter to `typed`. */
function editChapter(typed: string) {
  const text = useChapterText()
  text.setSavedText('旧文')
  text.typeText(typed)
  const chapter = {
    chapter: ref({ id: 3 }),
    volumes: { mayHaveVolumes: async () => false },
  } as unknown as ChapterState
  const options = { pickVolume: vi.fn(), onSaved: vi.fn(), leavePage: vi.fn() }
  const { openSaveConfirm: save } = effectScope().run(() => useSaving(chapter, text, options))!
  return { text, save }
}

it('if the user closes a chapter during a slow save, opens it again and saves a newer text, the service keeps the newer text', async () => {
  let storedText = '旧文'
  let finishOlderSave!: () => void
  const olderSaveArrives = new Promise<void>((resolve) => (finishOlderSave = resolve))
  vi.spyOn(api, 'saveChapterTextInBackground').mockImplementation(async ({ content }) => {
    if (content === '上半章') await olderSaveArrives
    storedText = content
    return { code: 200 }
  })
  const saves = [editChapter('上半章').save()]
  await flushPromises()
  saves.push(editChapter('上半章和下半章').save())
  await flushPromises()
  finishOlderSave()
  await Promise.all(saves)
  expect(storedText).toBe('上半章和下半章')
})

it('if the reply to a save is lost and the user returns to the text before it, this text counts as unsaved, because the service may have replaced it', async () => {
  vi.spyOn(api, 'saveChapterTextInBackground').mockRejectedValue(
    createApiError({ message: '', isReplyLost: true }),
  )
  const { text, save } = editChapter('新文')
  await save()
  text.typeText('旧文')
  expect(text.hasUnsavedChanges.value).toBe(true)
})

it.each([
  ['the service has saved the text before, but its reply was lost', '新文', true],
  ['a save has failed and the user has returned to the text before it', '旧文', false],
])(
  'if %s, the result of a sync is sent again after a failed save, because the service may have the text without it',
  async (_, syncedText, hasFirstSaveArrived) => {
    let storedText = '旧文'
    vi.spyOn(api, 'getChapter').mockImplementation(async () => ({
      code: 200,
      data: { id: 3, content: storedText },
    }))
    const sendSave = vi.spyOn(api, 'saveChapterTextInBackground')
    const lostReply = createApiError({ message: '', isReplyLost: true })
    sendSave.mockRejectedValueOnce(lostReply).mockRejectedValueOnce(lostReply)
    sendSave.mockResolvedValueOnce({ code: 200 })
    const { text, save } = editChapter('新文')
    await save()
    if (hasFirstSaveArrived) storedText = '新文'
    text.typeText(syncedText)
    const synced = { character_result: { new_characters: ['阿青'] } }
    await save(synced)
    await save(synced)
    expect(sendSave).toHaveBeenLastCalledWith(expect.objectContaining(synced))
  },
)
