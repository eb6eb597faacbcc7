import { until } from '@vueuse/core'
import { computed, onScopeDispose, ref, type Ref } from 'vue'
import { isUnanswered } from '@/api/answers'
import type { Id } from '@/api/records/reply'
import { usePoll } from '@/composables/usePoll'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { callComicAction, noReason, type ComicFailure } from '../calls/comic-action'
import type { Project } from '../frame/useProject'
import type { Pages } from '../page-list/usePages'
import { isMerged, type Merges } from '../preview/useMerges'
import { takeLongPictureHome } from './long-picture'

interface Editor {
  projectId: Ref<Id | undefined>
  project: Project
  pages: Pages
  merges: Merges
  say: (text: string) => void
  saveAll: () => Promise<boolean>
}

/** The service takes no more than one page in so much time. */
const pause = 5200
const namedPages = 3
const underReview = '该章节已进入审核，审核成功后会自动发布'
const unsigned = '您还没有成为签约作者，暂时无法发布，请前往签约中心完成签约'
const notReturned = '未返回结果（多因触发 5s 限流或队列已满，稍后重试即可）'

async function showSignPrompt(text: string) {
  const options = { title: '签约提示', confirmText: '前往签约', closesBeside: false }
  if (await showConfirm(text, options)) await navigateTo('/pages/sign-center/sign-center')
}

/** The comic leaves the editor: for its readers, or for its author's album. */
export function usePublishing({ projectId, project, pages, merges, say, saveAll }: Editor) {
  const isSheetOpen = ref(false)
  const step = ref<'' | 'checking' | 'merging' | 'sending'>('')
  const unmerged = computed(() => pages.pages.value.filter((page) => !isMerged(page)))

  const call = (action: string, fields: object) =>
    callComicAction(action, { project_id: projectId.value, ...fields })

  let run = 0
  /** Its author is about to leave. What was sent already goes on. */
  function withdraw() {
    if (step.value !== 'checking' && step.value !== 'merging') return
    run++
    step.value = ''
    isSheetOpen.value = false
    merges.endMerges()
  }
  onScopeDispose(withdraw)

  const isComplete = async () =>
    (await saveAll()) ||
    showConfirm('有修改没有保存成功，漫画里还看不到它们。仍要继续吗？', { confirmText: '继续' })

  async function countMissingShots() {
    // If nobody knows, the service counts once more before it takes the comic.
    const reply = await call('check_preview_ready', { scope: 'chapter' }).catch(() => undefined)
    return Math.max(0, (Number(reply?.total) || 0) - (Number(reply?.generated) || 0))
  }

  async function mergeRest() {
    const requestPageMerge = merges.beginMerges()
    const merging = []
    for (const [place, page] of unmerged.value.entries()) {
      if (place) await until(merges.isHalted).toBe(true, { timeout: pause })
      merging.push(requestPageMerge(page))
    }
    await Promise.all(merging)
    await pages.listAnew().catch(() => {})
  }

  function tellUnmerged() {
    const reasons = unmerged.value
      .slice(0, namedPages)
      .map((page) => `第${page.page_no || page.id}页：${merges.mergeOf(page)?.text || notReturned}`)
    const advice = '请等几秒后再点一次「发布为漫画章节」，会自动继续合成剩余页面。'
    void showAlert(`原因：${reasons.join('；')}\n\n${advice}`, {
      title: `还有 ${unmerged.value.length} 个页面未合成`,
      confirmText: '知道了',
    })
  }

  const { start: askForState } = usePoll(project.refreshState, { every: 3000, isDone: () => true })
  /** Without an answer it may have arrived all the same. */
  async function findPublished(failure: ComicFailure) {
    if (!isUnanswered(failure)) throw failure
    await askForState()
    if (!project.isLocked.value) throw failure
    return { status: project.project.value?.publish_status }
  }

  async function submit() {
    step.value = 'sending'
    isSheetOpen.value = false
    try {
      const reply = (await call('publish_project', { mode: 'chapter' }).catch(findPublished)) ?? {}
      project.changeProject({ is_locked: 1, publish_status: reply.status || 'pending_audit' })
      project.refreshState().catch(() => {})
      const text = reply.message || reply.msg || underReview
      if (reply.need_sign) void showSignPrompt(text)
      else say(text)
    } catch (reason) {
      const { code, data, message } = reason as ComicFailure
      if (code === 403 && data?.need_sign) void showSignPrompt(message === noReason ? unsigned : message)
      else say(message)
    }
    step.value = ''
  }

  async function publishAsChapter() {
    if (step.value) return
    const own = ++run
    const isWithdrawn = () => own !== run
    const stop = () => void (isWithdrawn() || (step.value = ''))

    step.value = 'checking'
    if (!(await isComplete())) return stop()
    const [missing] = await Promise.all([countMissingShots(), pages.listAnew().catch(() => {})])
    if (missing) {
      if (!isWithdrawn()) say(`还有 ${missing} 个镜头未生成，请全部生成后再提交审核`)
      return stop()
    }
    if (isWithdrawn()) return
    if (unmerged.value.length) {
      step.value = 'merging'
      await mergeRest()
      if (isWithdrawn()) return
      if (unmerged.value.length) {
        tellUnmerged()
        return stop()
      }
    }
    await submit()
  }

  async function exportLongImage() {
    if (step.value) return
    step.value = 'sending'
    isSheetOpen.value = false
    try {
      if (await isComplete()) {
        const reply = await call('publish_project', { mode: 'export' })
        await takeLongPictureHome(reply, project.project.value?.title)
        showToast({ title: '长图已保存到相册', icon: 'success' })
      }
    } catch (failure) {
      say((failure as Error).message)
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
    withdraw,
    publishAsChapter,
    exportLongImage,
  }
}

export type Publishing = ReturnType<typeof usePublishing>
