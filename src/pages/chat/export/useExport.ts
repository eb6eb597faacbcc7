import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { api } from '@/api'
import { refusalReason } from '@/api/outcomes'
import type { ChatMessage } from '@/api/records/chat'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyData, readableReason, replyText } from '@/api/replies'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'
import { saveLocalImageToAlbum } from '@/shell/album'
import { showAlert } from '@/shell/dialogs'
import { formatDate } from '@/shell/formatters'
import { hasLoginToken } from '@/shell/login-gates'
import type { Chat } from '../chat-state'
import { drawTranscript } from './draw-transcript'

export const exportTypes = { text: '文本', image: '长图' }
export type ExportType = keyof typeof exportTypes

const maxMessages = 200
/** If drawing takes longer on this device, the service draws the image. */
const drawingTimeoutMs = 60_000

function saveExportImage(blob: Blob) {
  const name = `聊天记录_${formatDate(Date.now(), 'YYYYMMDD')}.png`
  return saveLocalImageToAlbum({ blob, name })
}

export function useExport({ session: { chatSession, character }, appearance }: Chat) {
  const isExporting = ref(false)

  const requestExport = (messages: ChatMessage[], export_type: ExportType, more = {}): Promise<ApiReply> =>
    api.exportChat({
      session_id: chatSession.value.id,
      message_ids: messages.map(({ id }) => id),
      export_type,
      ...more,
    })

  async function copyTranscript(messages: ChatMessage[]) {
    const reply = await requestExport(messages, 'text')
    const { content, text } = replyData(reply)
    if (!content && !text) return showAlert(replyText(reply, '导出失败')).then(() => false)
    await copyText(content || text)
    showToast('导出成功')
    return true
  }

  const wallpaperUrl = () => chatSession.value.wallpaper_url || character.value.portrait_url || ''

  const drawOnDevice = (messages: ChatMessage[]) => {
    const { name, portrait_thumb_url, portrait_url } = character.value
    return drawTranscript({
      character: { name: name || '角色', avatar: portrait_thumb_url || portrait_url || '' },
      exportedAt: Date.now(),
      settings: appearance.settings.value,
      wallpaper: wallpaperUrl(),
      messages,
    })
  }

  async function drawOnService(messages: ChatMessage[]): Promise<Blob[]> {
    const reply = await requestExport(messages, 'image', { background_url: wallpaperUrl() })
    if (!isSuccess(reply)) throw new Error(replyText(reply, '导出失败'))
    const { image_base64 } = replyData(reply)
    if (!image_base64) throw new Error('后端未返回长图')
    const file = await fetch(`data:image/png;base64,${String(image_base64).replace(/^[^,]*,/, '')}`).catch(
      () => {
        throw new Error('解码图片失败')
      },
    )
    return [await file.blob()]
  }

  async function saveLongImage(messages: ChatMessage[]) {
    showLoading('长图生成中...')
    const drawn = await Promise.race([drawOnDevice(messages), promiseTimeout(drawingTimeoutMs)]).catch(
      () => undefined,
    )
    const pictures = drawn ?? (await drawOnService(messages))
    hideLoading()
    if (await saveExportImage(pictures[0]!))
      showToast(
        pictures.length > 1 ? `已生成 ${pictures.length} 张图片，首张已存相册` : '导出成功，已保存到相册',
      )
    return true
  }

  /** Resolves with true if the export is finished and its panel can close. */
  async function exportChatRecords(type: ExportType, messages: ChatMessage[]): Promise<boolean> {
    if (isExporting.value) return false
    if (!messages.length) return showAlert('请选择要导出的消息').then(() => false)
    if (messages.length > maxMessages) return showAlert('最多支持导出 200 条消息').then(() => false)
    isExporting.value = true
    try {
      return await (type === 'text' ? copyTranscript(messages) : saveLongImage(messages))
    } catch (failure) {
      hideLoading()
      // The user needs no message if the login has expired: the login page has opened and says so.
      if (!hasLoginToken()) return false
      const reason = type === 'image' ? readableReason(failure) : refusalReason(failure as ApiReply, '')
      await showAlert(reason || (type === 'text' ? '导出失败，请重试' : '长图生成失败，请重试'))
      return false
    } finally {
      isExporting.value = false
    }
  }

  return { isExporting, exportChatRecords }
}
