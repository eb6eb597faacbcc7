import { computed, ref } from 'vue'
import { api } from '@/api'
import { accepted, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'
import { containsSensitiveText } from '@/shell/text-checks'
import { showPageAlert } from '../page-dialogs'
import type { NovelWorkspace } from '../useNovel'
import { parseOutline, replaceSection, type OutlineSection } from './outline-text'

/** In the order of the cards. */
export const sectionCards = [
  { section: 'highlights', title: '亮点&简介', limit: 500 },
  { section: 'background', title: '故事背景设定', limit: 2000 },
  { section: 'plot', title: '故事主要情节', limit: 5000 },
] as const satisfies { section: OutlineSection; title: string; limit: number }[]
export type SectionCard = (typeof sectionCards)[number]

export function useOutline({ novelId, novel, loadNovelDetail }: NovelWorkspace) {
  const sections = computed(() => parseOutline(novel.value?.outline ?? ''))
  const card = ref<SectionCard>(sectionCards[0])
  const editing = ref(false)
  const saving = ref(false)

  function edit(chosen: SectionCard) {
    card.value = chosen
    editing.value = true
  }

  async function save(text: string) {
    const { section, limit } = card.value
    if (saving.value) return
    if (!text.trim()) return showPageAlert('内容不能为空')
    if (containsSensitiveText(text)) return showPageAlert('大纲内容包含敏感词汇，请重新输入')
    if (text.length > limit) return showPageAlert(`内容不能超过${limit}字`)
    saving.value = true
    const { title, idea, outline } = novel.value!
    try {
      const reply = await api.updateNovel({
        id: novelId.value,
        title,
        idea: idea ?? '',
        outline: replaceSection(outline ?? '', section, text),
      })
      if (!accepted(reply)) return showPageAlert(replyText(reply, '保存失败'))
      editing.value = false
      void showPageAlert('保存成功')
      void loadNovelDetail()
    } catch {
      void showPageAlert('保存失败，请稍后重试')
    } finally {
      saving.value = false
    }
  }

  async function copyHighlights() {
    const { highlights } = sections.value
    if (!highlights) return showToast('暂无内容可复制')
    try {
      await copyText(highlights)
      showToast({ title: '复制成功', icon: 'success' })
    } catch {
      showToast('复制失败')
    }
  }

  return { sections, card, editing, saving, edit, save, copyHighlights }
}
