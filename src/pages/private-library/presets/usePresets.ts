import { reactive } from 'vue'
import { api } from '@/api'
import type { LibraryPreset } from '@/api/records/library'
import { usePagedList } from '@/composables/usePagedList'
import { showToast } from '@/platform/dialogs'
import { showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { reportOutcome } from '@/shell/report-outcome'

export function usePresets() {
  const presets = reactive(
    usePagedList<LibraryPreset>(api.getPrivateLibraryPresets, {
      pageSize: Infinity,
      failedText: '加载预设失败',
    }),
  )

  async function load() {
    await presets.reload()
    if (presets.error && hasLoginToken()) showToast(presets.error)
  }

  async function remove(preset: LibraryPreset) {
    if (!(await showConfirm('确定要删除这个预设吗？', { title: '确认删除' }))) return
    const isGone = await reportOutcome(api.deletePrivateLibraryPreset({ id: preset.id }), {
      successText: '预设删除成功',
      refusalText: '删除失败',
      noReplyText: '删除失败，请重试',
      checkDone: () => presets.isGoneAfterRefresh(preset),
    })
    if (!isGone) return
    presets.removeRow(preset)
    void load()
  }

  return { presets, load, remove }
}
