import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { GenerationHistoryItem } from '@/api/records/generation'
import { createApiError } from '@/api/request-client'
import type { ChapterWorkspace } from '../workspace'
import { useProgressSync } from './useProgressSync'

const content = '潮水退去'
const intelligence = { timeline_development: '渡口重开' }
const showSyncedIntel = vi.fn()

function openChapter() {
  const workspace = {
    editor: { editorText: ref(content), aiActivity: ref(), isAiBusy: ref(false) },
    storedChapter: { currentChapterId: 5, chapter: ref({ title: '渡口' }) },
    intel: { readIntel: (found: unknown) => found, showSyncedIntel },
  } as unknown as ChapterWorkspace
  const scope = effectScope()
  return { leave: () => scope.stop(), ...scope.run(() => useProgressSync(workspace))! }
}

it('if the reply to a sync is lost after the chapter was closed, its result is later shown without a new charge', async () => {
  const versions: Partial<GenerationHistoryItem>[] = []
  vi.spyOn(api, 'getWorldChapterHistory').mockImplementation(async () => ({
    code: 200,
    data: { list: versions as GenerationHistoryItem[] },
  }))
  vi.spyOn(api, 'restoreWorldChapterHistory').mockResolvedValue({
    code: 200,
    data: { content, intelligence },
  })
  const chapter = openChapter()
  const send = vi.spyOn(api, 'syncWorldChapterIntelligence').mockImplementation(async () => {
    chapter.leave()
    versions.push({ id: 1, word_count: content.length })
    throw createApiError({ message: '', isReplyLost: true })
  })
  await chapter.syncProgress()
  void openChapter().syncProgress()
  await vi.waitFor(() => expect(showSyncedIntel).toHaveBeenCalledWith(intelligence))
  expect(send).toHaveBeenCalledOnce()
})
