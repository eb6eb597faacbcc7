import { ref, shallowRef } from 'vue'
import { api, API_BASE } from '@/api'
import {
  cancelledText,
  containsAny,
  coverNetworkWords,
  coverRefusalWords,
  interruptedText,
  sensitiveCoverWords,
} from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import type { Id } from '@/api/records/reply'
import { isBareStatus } from '@/api/replies'
import { usePaidRun } from '@/composables/usePaidRun'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { toBase64 } from '@/platform/local-file'
import type { LocalPicture } from '@/platform/pictures'
import { resolveCoverUrl } from '@/shell/asset-url'
import { checkLogin } from '@/shell/check-login'
import { showAlert } from '@/shell/dialogs'
import { tellFailedRun } from '@/shell/failed-run'
import type { Box } from './crop-box'
import { cutCover } from './cut-cover'
import { saveCover, type NewCover } from './save-cover'
import { coverOf } from './send-cover'
import type { CoverMode } from './useDrawnCover'
import { usePicturePicker } from './usePicturePicker'

/** What the service is asked for, by the way in which it makes a cover. */
export type CoverRequests = Record<Exclude<CoverMode, 'upload'>, object>

const question = {
  title: '提示',
  text: '智能生成封面将消耗10000字包，确定继续吗？',
  confirmText: '确定',
}
const sensitiveText = '创作思路/模板设定/笔名/书名等内容包含敏感信息，请检查修改后重新提交'

function textOf(failure: any): string {
  const said = typeof failure === 'string' ? failure : failure?.msg || failure?.message
  if (!said || isBareStatus(said)) return '生成失败'
  if (containsAny(said.toLowerCase(), coverNetworkWords)) return interruptedText
  return containsAny(said, sensitiveCoverWords) ? sensitiveText : said
}

const say = (text: string) => void showAlert(text, { confirmText: '确定' })

/**
 * A work's way to another cover. The new one waits here until the work has it or a newer one takes its place. It
 * outlives the page it stands on: what was paid for arrives also while its author is elsewhere.
 */
export function useCoverEditor(workId: Id, kept: NewCover | null) {
  const shown = ref(false)
  const mode = ref<CoverMode>('ai')
  const cover = shallowRef(kept)
  /** How the service is making one. */
  const making = ref<keyof CoverRequests>()
  const saving = ref(false)
  const isOver = ref(false)
  const cropSource = shallowRef<LocalPicture | null>(null)
  const { noteShown, pickPicture } = usePicturePicker()

  let isPageOpen: StillWanted = () => false
  const isWatching = () => isPageOpen() && shown.value
  const aiRun = usePaidRun(isWatching)

  function open(isOpen: StillWanted) {
    isPageOpen = isOpen
    mode.value = 'ai'
    shown.value = true
  }
  const close = () => void (shown.value = false)

  async function requestCover(way: keyof CoverRequests, requests: CoverRequests) {
    making.value = way
    try {
      // The window says itself that it waits; the author may leave it.
      const url = `${API_BASE}/generate_cover.php`
      const reply = await api.post(url, requests[way], { showLoading: false, isWanted: isWatching })
      cover.value = { image: resolveCoverUrl(coverOf(reply, '生成失败')), isOwn: false }
    } catch (failure) {
      const message = textOf(failure)
      // Whoever closed the window over the price has answered it.
      const isWanted = message === cancelledText ? isWatching : isPageOpen
      void tellFailedRun({ message, words: coverRefusalWords, isWanted, say })
    } finally {
      making.value = undefined
    }
  }

  /** In the chosen way. The former one stays until then. */
  function renew(requests: CoverRequests) {
    if (making.value || saving.value) return
    if (mode.value === 'upload') void pickCoverImage()
    else if (mode.value === 'default') void requestCover('default', requests)
    else void aiRun.start(question, () => requestCover('ai', requests))
  }

  async function pickCoverImage() {
    const picture = await pickPicture()
    if (picture && isWatching()) cropSource.value = picture
  }

  const closeCropper = () => void (cropSource.value = null)

  async function takePart(part: Box) {
    const source = cropSource.value
    if (!source) return
    const { blob } = await cutCover(source, part)
    if (cropSource.value !== source) return
    cover.value = { image: `data:${blob.type};base64,${await toBase64(blob)}`, isOwn: true }
    closeCropper()
  }

  async function save() {
    if (!cover.value || making.value || saving.value) return
    saving.value = true
    showLoading('保存中...')
    const problem = await saveCover(workId, cover.value)
    saving.value = false
    isOver.value = !problem
    if (!isPageOpen()) return
    hideLoading()
    if (!problem) {
      close()
      showToast({ title: '封面修改成功', icon: 'success' })
    } else if (await checkLogin()) say(problem)
  }

  return {
    shown,
    mode,
    cover,
    making,
    isOver,
    unsaved: cover,
    cropSource,
    noteShown,
    open,
    close,
    renew,
    closeCropper,
    takePart,
    save,
  }
}

export type CoverEditor = ReturnType<typeof useCoverEditor>
