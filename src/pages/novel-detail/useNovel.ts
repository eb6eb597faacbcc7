import { ref } from 'vue'
import { api } from '@/api'
import type { Novel } from '@/api/records/novel'
import { accepted, recordIn, replyText } from '@/api/replies'
import { useNewest } from '@/composables/useNewest'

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

  /** The service takes the author's texts together: what it has taken stands here at once, for the next one to go along. */
  async function saveNovel(changes: Pick<Novel, 'idea' | 'outline' | 'template_data'>) {
    const { title, idea, outline } = novel.value!
    const texts = { title, idea: idea ?? '', outline: outline ?? '', ...changes }
    const reply = await api.updateNovel({ id: novelId, ...texts })
    if (accepted(reply)) Object.assign(novel.value!, changes)
    return reply
  }

  return { novel, reloadNovel, saveNovel }
}

/** For whoever changes a part of it. */
export type NovelAccess = Omit<ReturnType<typeof useNovel>, 'reloadNovel'> & {
  loadNovelDetail: () => Promise<void>
  catchUp: () => Promise<void>
}
