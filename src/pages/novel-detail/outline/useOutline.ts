import { computed, ref } from 'vue'
import { showToast } from '@/platform/dialogs'
import { copyWithToast } from '@/shell/copy'
import { containsSensitiveText } from '@/shell/text-checks'
import { showPageAlert } from '../page-dialogs'
import { useEditing } from '../useEditing'
import type { NovelAccess } from '../useNovel'
import { parseOutline, replaceSection, type OutlineSection } from './outline-text'

/** The sections in the order in which the page shows them. In the text of the outline, 亮点 comes last. */
export const sectionCards = [
  { key: 'highlights', title: '亮点&简介', limit: 500 },
  { key: 'background', title: '故事背景设定', limit: 2000 },
  { key: 'plot', title: '故事主要情节', limit: 5000 },
] as const satisfies { key: OutlineSection; title: string; limit: number }[]
export type SectionCard = (typeof sectionCards)[number]

export function useOutline({ novel, saveNovelInfo, loadNovelDetail }: NovelAccess) {
  const sectionTexts = computed(() => parseOutline(novel.value?.outline ?? ''))
  const editedSection = ref<SectionCard>(sectionCards[0])
  const { isEditorOpen, saving, saveAndReport } = useEditing(loadNovelDetail)

  function openEditor(chosen: SectionCard) {
    editedSection.value = chosen
    isEditorOpen.value = true
  }

  async function save(text: string) {
    const { key: section, limit } = editedSection.value
    if (!text.trim()) return void showPageAlert('内容不能为空')
    if (containsSensitiveText(text)) return void showPageAlert('大纲内容包含敏感词汇，请重新输入')
    if (text.length > limit) return void showPageAlert(`内容不能超过${limit}字`)
    return saveAndReport(() =>
      saveNovelInfo(() => ({ outline: replaceSection(novel.value!.outline ?? '', section, text) })),
    )
  }

  function copyHighlights() {
    const { highlights } = sectionTexts.value
    return highlights ? copyWithToast(highlights) : showToast('暂无内容可复制')
  }

  return { sectionTexts, editedSection, isEditorOpen, saving, openEditor, save, copyHighlights }
}
