import { ref } from 'vue'
import { withLineFeeds } from '@/components/prose-field/line-feeds'
import { showToast } from '@/platform/dialogs'
import { pickTextFile } from '@/platform/files'
import { showConfirm } from '@/shell/dialogs'
import { maxSceneLength, type Inputs } from './useInputs'

/** Fills in the scene from a text file on the device. */
export function useSceneFile({ scene }: Inputs) {
  /** Whether the page explains why the app reads files. The user has to close this notice. */
  const noticeOpen = ref(false)

  async function pickSceneFile() {
    noticeOpen.value = true
    const picked = await pickTextFile(maxSceneLength).catch(() => ({ status: 'refused' as const }))
    if (picked.status === 'cancelled') return
    const text = 'text' in picked ? withLineFeeds(picked.text).slice(0, maxSceneLength) : ''
    if (!text.trim()) return showUploadUnavailable()
    scene.text = text
    showToast({ title: `已读取${text.length}字`, icon: 'success', duration: 2000 })
  }

  async function showUploadUnavailable() {
    const text = '当前环境下无法选择文件，请切换到"粘贴内容"方式输入小说文本'
    if (await showConfirm(text, { title: '上传不可用', confirmText: '切换到粘贴' })) scene.method = 'paste'
  }

  return { noticeOpen, pickSceneFile }
}
