import { ref } from 'vue'
import { api } from '@/api'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { Novel } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, nonEmptyRecord, isRefused, recordOrEmpty, replyText } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'

/** The novel's own record: its title, its outline, its settings. */
export function useNovel(novelId: string) {
  const novel = ref<Novel | null>(null)
  const newest = useNewestRequest()
  /** What stands here may be stored no more. */
  let isBehind = false
  /** `taken` is what the service is known to have all the same. */
  function markOutdated(taken?: Partial<Novel>) {
    isBehind = true
    if (taken) novel.value = { ...novel.value!, ...taken }
  }

  /** Returns why it did not come, in the service's words. What is there stays until then. */
  async function reloadNovel(): Promise<string | undefined> {
    const shown = novel.value
    const reply = await newest(api.getNovelDetail({ id: novelId }))
    if (reply === undefined) return
    // The reply knows nothing of what was changed meanwhile. If no newer one comes, what is there will do.
    if (novel.value !== shown) return void (await reloadNovel().catch(() => {}))
    if (!isSuccess(reply)) return replyText(reply, '加载失败')
    const data = recordOrEmpty(reply.data)
    const record = nonEmptyRecord(data.novel ?? data)
    if (!record) return '没有找到这部小说'
    novel.value = { ...record, template: nonEmptyRecord(record.template) ?? null } as Novel
    isBehind = false
  }

  const isStored = (changes: Partial<Novel>) =>
    reloadNovel().then(
      (problem) =>
        !problem &&
        Object.entries(changes).every(
          ([field, value]) => (novel.value?.[field as keyof Novel] ?? '') === (value ?? ''),
        ),
      () => false,
    )

  /** What the service has taken stands here at once, also where its answer was lost: the next change relies on it. */
  async function change(changes: Partial<Novel>, sent = changes): Promise<ApiReply> {
    const outcome = await outcomeOf(api.updateNovel({ id: novelId, ...sent }))
    const isTaken = isSuccess(outcome) || (isOutcomeUnknown(outcome) && (await isStored(changes)))
    if (isTaken) novel.value = { ...novel.value!, ...changes }
    else if (isOutcomeUnknown(outcome) || !isRefused(outcome)) markOutdated()
    return isTaken ? { code: 200 } : outcome
  }

  const renameNovel = (title: string) => change({ title })

  /** The service takes the author's texts together: nobody writes a change into those that may be there no more. */
  async function saveNovel(changesNow: () => Pick<Novel, 'idea' | 'outline' | 'template_data'>) {
    if (isBehind) await reloadNovel()
    if (isBehind) throw new Error()
    const { title, idea, outline } = novel.value!
    const changes = changesNow()
    return change(changes, { title, idea: idea ?? '', outline: outline ?? '', ...changes })
  }

  return { novel, markOutdated, reloadNovel, renameNovel, saveNovel }
}

/** For whoever changes a part of it. */
export type NovelAccess = Pick<ReturnType<typeof useNovel>, 'novel' | 'saveNovel'> & {
  loadNovelDetail: (tells?: boolean) => Promise<void>
}
