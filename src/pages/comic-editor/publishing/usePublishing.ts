import { until } from '@vueuse/core'
import { computed, onScopeDispose, ref, type Ref } from 'vue'
import type { Id } from '@/api/records/reply'
import { numberOrZero } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { callComicAction } from '../calls/comic-action'
import type { Project } from '../frame/useProject'
import type { Pages } from '../page-list/usePages'
import { isMerged, type PageImages } from '../preview/usePageImages'
import { takeLongPictureHome } from './long-picture'
import { useSubmission } from './useSubmission'

interface Editor {
  projectId: Ref<Id | undefined>
  project: Project
  pages: Pages
  pageImages: PageImages
  showMessage: (text: string) => void
  saveAll: () => Promise<boolean>
}

/** The service takes no more than one page in so much time. */
const pause = 5200
const namedPages = 3
const notReturned = '未返回结果（多因触发 5s 限流或队列已满，稍后重试即可）'

/** The comic leaves the editor: for its readers, or for its author's album. */
export function usePublishing({ projectId, project, pages, pageImages, showMessage, saveAll }: Editor) {
  const isSheetOpen = ref(false)
  const step = ref<'' | 'checking' | 'merging' | 'sending'>('')
  const unmerged = computed(() => pages.list.value.filter((page) => !isMerged(page)))
  const submit = useSubmission({ project, showMessage })

  const call = (action: string, fields: object) =>
    callComicAction(action, { project_id: projectId.value, ...fields })

  let run = 0
  /** Its author is about to leave. What was sent already goes on. True when there was anything to stop. */
  function cancel() {
    if (step.value !== 'checking' && step.value !== 'merging') return false
    run++
    step.value = ''
    isSheetOpen.value = false
    pageImages.endMerges()
    return true
  }
  onScopeDispose(cancel)

  const isComplete = async () =>
    (await saveAll()) ||
    showConfirm('有修改没有保存成功，漫画里还看不到它们。仍要继续吗？', { confirmText: '继续' })

  async function countMissingShots() {
    // If nobody knows, the service counts once more before it takes the comic.
    const reply = await call('check_preview_ready', { scope: 'chapter' }).catch(() => undefined)
    return Math.max(0, numberOrZero(reply?.total) - numberOrZero(reply?.generated))
  }

  async function mergeRest() {
    const requestPageMerge = pageImages.beginMerges()
    const merging = []
    for (const [place, page] of unmerged.value.entries()) {
      if (place) await until(pageImages.isHalted).toBe(true, { timeout: pause })
      merging.push(requestPageMerge(page))
    }
    await Promise.all(merging)
    await pages.reload().catch(() => {})
  }

  function tellUnmerged() {
    const reasons = unmerged.value
      .slice(0, namedPages)
      .map((page) => `第${page.page_no || page.id}页：${pageImages.mergeOf(page)?.text || notReturned}`)
    const advice = '请等几秒后再点一次「发布为漫画章节」，会自动继续合成剩余页面。'
    void showAlert(`原因：${reasons.join('；')}\n\n${advice}`, {
      title: `还有 ${unmerged.value.length} 个页面未合成`,
      confirmText: '知道了',
    })
  }

  /** True when the comic can go as it is; otherwise its author knows why not, or has left. */
  async function prepare(isWithdrawn: () => boolean) {
    if (!(await isComplete())) return false
    const [missing] = await Promise.all([countMissingShots(), pages.reload().catch(() => {})])
    if (isWithdrawn()) return false
    if (missing) showMessage(`还有 ${missing} 个镜头未生成，请全部生成后再提交审核`)
    if (missing || !unmerged.value.length) return !missing

    step.value = 'merging'
    await mergeRest()
    if (isWithdrawn()) return false
    // Without a login the login page says enough.
    if (unmerged.value.length && hasLoginToken()) tellUnmerged()
    return !unmerged.value.length
  }

  async function publishAsChapter() {
    if (step.value) return
    const own = ++run
    step.value = 'checking'
    const isReady = await prepare(() => own !== run)
    if (own !== run) return
    if (isReady) {
      step.value = 'sending'
      isSheetOpen.value = false
      await submit()
    }
    step.value = ''
  }

  async function exportLongImage() {
    if (step.value) return
    step.value = 'sending'
    isSheetOpen.value = false
    try {
      if (await isComplete()) {
        const reply = await call('publish_project', { mode: 'export' })
        await takeLongPictureHome(reply, project.record.value?.title)
        showToast({ title: '长图已保存到相册', icon: 'success' })
      }
    } catch (failure) {
      showMessage((failure as Error).message)
    }
    step.value = ''
  }

  return {
    isSheetOpen,
    isBusy: computed(() => step.value !== ''),
    /** What its author waits for, in words. */
    waitText: computed(() => {
      if (step.value === 'merging') return `自动合成中 剩${unmerged.value.length}页`
      return { '': '', checking: '加载中...', sending: '发布中...' }[step.value]
    }),
    cancel,
    publishAsChapter,
    exportLongImage,
  }
}
