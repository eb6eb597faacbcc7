import { ref } from 'vue'
import { api } from '@/api'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { Novel } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, nonEmptyRecord, isRefused, recordOrEmpty, replyText } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'

/**
 * Loads and saves the novel itself, with its title, outline and settings. Chapters and characters are loaded
 * separately.
 */
export function useNovel(novelId: string) {
  const novel = ref<Novel | null>(null)
  const ifNewest = useNewestRequest()
  /** Whether the service may have a newer version of the novel. */
  let isOutdated = false
  /**
   * Call this after the novel was changed without `saveNovelInfo`, for example by the outline wizard. The next
   * `saveNovelInfo` then loads the novel before it saves. Otherwise it would overwrite the new texts, because it
   * always sends title, idea and outline together. The page shows `savedChanges` at once.
   */
  function markOutdated(savedChanges?: Partial<Novel>) {
    isOutdated = true
    if (savedChanges) novel.value = { ...novel.value!, ...savedChanges }
  }

  /** If the novel cannot be loaded, resolves with the error text or rejects. The old data stays in both cases. */
  async function reloadNovel(): Promise<string | undefined> {
    const novelBefore = novel.value
    const reply = await ifNewest(api.getNovelDetail({ id: novelId }))
    if (reply === undefined) return
    // The user has changed the novel while this request was running, so the reply may be outdated. Load it again, and
    // keep the changed data if that fails.
    if (novel.value !== novelBefore) return void (await reloadNovel().catch(() => {}))
    if (!isSuccess(reply)) return replyText(reply, '加载失败')
    const data = recordOrEmpty(reply.data)
    const record = nonEmptyRecord(data.novel ?? data)
    if (!record) return '没有找到这部小说'
    novel.value = { ...record, template: nonEmptyRecord(record.template) ?? null } as Novel
    isOutdated = false
  }

  const reloadAndCheckSaved = (changes: Partial<Novel>) =>
    reloadNovel().then(
      (problem) =>
        !problem &&
        Object.entries(changes).every(
          ([field, value]) => (novel.value?.[field as keyof Novel] ?? '') === (value ?? ''),
        ),
      () => false,
    )

  /**
   * Saves changes and shows them on the page. If the reply was lost, loads the novel to find out whether they were
   * saved.
   */
  async function saveChanges(changes: Partial<Novel>, sentFields = changes): Promise<ApiReply> {
    const outcome = await outcomeOf(api.updateNovel({ id: novelId, ...sentFields }))
    const isSaved = isSuccess(outcome) || (isOutcomeUnknown(outcome) && (await reloadAndCheckSaved(changes)))
    if (isSaved) novel.value = { ...novel.value!, ...changes }
    else if (isOutcomeUnknown(outcome) || !isRefused(outcome)) markOutdated()
    return isSaved ? { code: 200 } : outcome
  }

  const renameNovel = (title: string) => saveChanges({ title })

  /**
   * The service always saves title, idea and outline together. If they may be outdated, the novel is loaded first, so
   * that the save does not overwrite newer texts.
   */
  async function saveNovelInfo(getChanges: () => Pick<Novel, 'idea' | 'outline' | 'template_data'>) {
    if (isOutdated) await reloadNovel()
    if (isOutdated) throw new Error()
    const { title, idea, outline } = novel.value!
    const changes = getChanges()
    return saveChanges(changes, { title, idea: idea ?? '', outline: outline ?? '', ...changes })
  }

  return { novel, markOutdated, reloadNovel, renameNovel, saveNovelInfo }
}

/** The data and functions with which the outline and settings tabs edit the novel. */
export type NovelAccess = Pick<ReturnType<typeof useNovel>, 'novel' | 'saveNovelInfo'> & {
  loadNovelDetail: (showsFailure?: boolean) => Promise<void>
}
