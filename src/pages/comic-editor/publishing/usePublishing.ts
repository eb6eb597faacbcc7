import { until } from '@vueuse/core'
import { computed, onScopeDispose, ref, type Ref } from 'vue'
import type { IsWanted } from '@/api/quote'
import type { Id } from '@/api/records/reply'
import { numberOrZero } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { callComicAction } from '../calls/comic-action'
import type { Project } from '../frame/useProject'
import type { Pages } from '../page-list/usePages'
import { hasMergeFailed, isMerged, type PageImages } from '../preview/usePageImages'
import { saveLongPicture } from './long-picture'
import { useSubmission } from './useSubmission'

interface Editor {
  projectId: Ref<Id | undefined>
  project: Project
  pages: Pages
  pageImages: PageImages
  showEditorMessage: (text: string) => void
  saveAll: () => Promise<boolean>
}

/** The service makes the image of at most one page in five seconds. */
const mergePauseMs = 5200
const maxNamedPages = 3
const noReplyText = '未返回结果（多因触发 5s 限流或队列已满，稍后重试即可）'

/** Publishes the comic as a chapter, or exports it to the user's photo album. */
export function usePublishing({ projectId, project, pages, pageImages, showEditorMessage, saveAll }: Editor) {
  const isSheetOpen = ref(false)
  const step = ref<'' | 'checking' | 'merging' | 'sending'>('')
  /** Whether publishing has begun, but can still be stopped: the comic is not being submitted yet. */
  const isPreparing = computed(() => step.value === 'checking' || step.value === 'merging')
  const unmergedPages = computed(() => pages.list.value.filter((page) => !isMerged(page)))
  const submit = useSubmission({ project, showEditorMessage })

  const call = (action: string, fields: object) =>
    callComicAction(action, { project_id: projectId.value, ...fields })

  let runNumber = 0
  /**
   * Stops publishing when the user is about to leave. Returns false if there is nothing to stop, or if the comic is
   * already being submitted or exported, which cannot be stopped.
   */
  function cancel() {
    if (!isPreparing.value) return false
    runNumber++
    step.value = ''
    isSheetOpen.value = false
    pageImages.endMergeRun()
    return true
  }
  onScopeDispose(cancel)

  const saveAllOrConfirm = async (isWanted: IsWanted) =>
    (await saveAll()) ||
    showConfirm('有修改没有保存成功，漫画里还看不到它们。仍要继续吗？', { confirmText: '继续', isWanted })

  async function countMissingShots() {
    // If this request fails, publishing goes on: when the comic is submitted, the service itself checks whether all
    // pictures are drawn.
    const reply = await call('check_preview_ready', { scope: 'chapter' }).catch(() => undefined)
    return Math.max(0, numberOrZero(reply?.total) - numberOrZero(reply?.generated))
  }

  async function mergeRemainingPages() {
    const requestPageMerge = pageImages.startMergeRun()
    const merging = []
    for (const [index, page] of unmergedPages.value.entries()) {
      if (index) await until(pageImages.isHalted).toBe(true, { timeout: mergePauseMs })
      merging.push(requestPageMerge(page))
    }
    await Promise.all(merging)
    await pages.reload().catch(() => {})
  }

  /**
   * Tells the user how many pages still have no image, and why. Resolves with true if the comic is to be published all
   * the same. The user can choose this if the service has failed to merge each of these pages, since they could
   * otherwise block the comic forever.
   */
  async function confirmUnmergedPages() {
    const reasons = unmergedPages.value
      .slice(0, maxNamedPages)
      .map((page) => `第${page.page_no || page.id}页：${pageImages.mergeOf(page)?.text || noReplyText}`)
    const reasonText = `原因：${reasons.join('；')}\n\n`
    const title = `还有 ${unmergedPages.value.length} 个页面未合成`
    if (unmergedPages.value.every(hasMergeFailed) && !pageImages.isHalted())
      return showConfirm(
        `${reasonText}可以先取消，等几秒后再发布一次，会自动重新合成。漫画提交后会被锁定，不能再修改。仍要发布吗？`,
        { title, confirmText: '仍要发布' },
      )
    const advice = '请等几秒后再点一次「发布为漫画章节」，会自动继续合成剩余页面。'
    void showAlert(reasonText + advice, { title, confirmText: '知道了' })
    return false
  }

  /**
   * Saves the comic, and requests the images of all pages that have none. Resolves with true if the comic can be
   * submitted. Otherwise the user was told why, or has left.
   */
  async function prepare(isCancelled: () => boolean) {
    if (!(await saveAllOrConfirm(() => !isCancelled()))) return false
    const [missingShotCount] = await Promise.all([countMissingShots(), pages.reload().catch(() => {})])
    if (isCancelled()) return false
    if (missingShotCount) {
      showEditorMessage(`还有 ${missingShotCount} 个镜头未生成，请全部生成后再提交审核`)
      return false
    }
    if (!unmergedPages.value.length) return true

    step.value = 'merging'
    await mergeRemainingPages()
    if (isCancelled()) return false
    if (!unmergedPages.value.length) return true
    // The user needs no message if the login has expired: the login page has opened and says so.
    return hasLoginToken() && confirmUnmergedPages()
  }

  async function publishAsChapter() {
    if (step.value) return
    const thisRun = ++runNumber
    step.value = 'checking'
    const isReady = await prepare(() => thisRun !== runNumber)
    if (thisRun !== runNumber) return
    if (isReady) {
      step.value = 'sending'
      isSheetOpen.value = false
      await submit()
    }
    step.value = ''
  }

  const isEditorOpen = useStillWanted()
  async function exportLongImage() {
    if (step.value) return
    step.value = 'sending'
    isSheetOpen.value = false
    try {
      if (await saveAllOrConfirm(isEditorOpen)) {
        const reply = await call('publish_project', { mode: 'export' })
        await saveLongPicture(reply, project.comic.value?.title)
        showToast({ title: '长图已保存到相册', icon: 'success' })
      }
    } catch (failure) {
      showEditorMessage((failure as Error).message)
    }
    step.value = ''
  }

  return {
    isSheetOpen,
    isBusy: computed(() => step.value !== ''),
    isPreparing,
    /** Shown while the user waits. Empty if nothing is being published or exported. */
    waitText: computed(() => {
      if (step.value === 'merging') return `自动合成中 剩${unmergedPages.value.length}页`
      return { '': '', checking: '加载中...', sending: '发布中...' }[step.value]
    }),
    openPublishSheet: () => void (isSheetOpen.value = true),
    cancel,
    publishAsChapter,
    exportLongImage,
  }
}
