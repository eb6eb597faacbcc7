import { ref } from 'vue'
import { api } from '@/api'
import type { Novel } from '@/api/records/novel'
import { accepted, recordIn, replyText } from '@/api/replies'
import { useNewest } from '@/composables/useNewest'
import { replyTo } from '@/shell/tell-outcome'

const isEmpty = (record: object) => !Object.keys(record).length

/** The novel's own record: its title, its outline, its settings. */
export function useNovel(novelId: string) {
  const novel = ref<Novel | null>(null)
  const newest = useNewest()

  /** Returns why it did not come, in the service's words. What is there stays until then. */
  async function reloadNovel(): Promise<string | undefined> {
    const reply = await newest(api.getNovelDetail({ id: novelId }))
    if (!reply) return
    if (!accepted(reply)) return replyText(reply, '加载失败')
    const data = recordIn(reply.data)
    const record = recordIn(data.novel ?? data)
    if (isEmpty(record)) return '没有找到这部小说'
    const template = recordIn(record.template)
    novel.value = { ...record, template: isEmpty(template) ? null : template } as Novel
  }

  const isStored = async (changes: Partial<Novel>) =>
    !(await reloadNovel()) &&
    Object.entries(changes).every(([field, value]) => novel.value?.[field as keyof Novel] === value)

  /** What the service has taken stands here at once, also where its answer was lost: the next change relies on it. */
  async function change(changes: Partial<Novel>, sent = changes) {
    const reply = await replyTo(api.updateNovel({ id: novelId, ...sent }), () => isStored(changes))
    if (accepted(reply)) Object.assign(novel.value!, changes)
    return reply
  }

  const renameNovel = (title: string) => change({ title })

  /** The service takes the author's texts together. */
  function saveNovel(changes: Pick<Novel, 'idea' | 'outline' | 'template_data'>) {
    const { title, idea, outline } = novel.value!
    return change(changes, { title, idea: idea ?? '', outline: outline ?? '', ...changes })
  }

  return { novel, reloadNovel, renameNovel, saveNovel }
}

/** For whoever changes a part of it. */
export type NovelAccess = Omit<ReturnType<typeof useNovel>, 'reloadNovel' | 'renameNovel'> & {
  loadNovelDetail: () => Promise<void>
  catchUp: () => Promise<void>
}
