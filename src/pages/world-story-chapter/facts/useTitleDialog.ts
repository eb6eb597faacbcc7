import { ref } from 'vue'
import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import type { ModerationResult } from '@/api/records/world'
import { hasSuccessCode, replyData, isExplicitlyFalse, listOrEmpty } from '@/api/replies'
import { useCountdown } from '@/composables/useCountdown'
import { showAlert } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { showPageTip } from '../show-dismissible-alert'
import type { ChapterWorkspace } from '../workspace'

const maxTitleLength = 20
const minCheckIntervalMs = 5000
const unreachableText = '审核服务异常，请稍后重试'

/**
 * Changes the title of the chapter. Other users will read it, so the service checks it for forbidden content first.
 */
export function useTitleDialog({ currentChapterId, chapter, checkSaved }: ChapterWorkspace['storedChapter']) {
  const visible = ref(false)
  const titleChecking = ref(false)
  /**
   * Why the service has refused the new title or could not check it. Undefined if the title is allowed, empty if the
   * service gave no reason.
   */
  const refusal = ref<string>()
  const { secondsLeft: titleCooldownSeconds, start: startCooldown } = useCountdown()
  let lastTitleCheckAt = 0

  const secondsToWait = () =>
    Math.max(Math.ceil((lastTitleCheckAt + minCheckIntervalMs - Date.now()) / 1000), 0)

  function open() {
    refusal.value = undefined
    startCooldown(secondsToWait())
    visible.value = true
  }

  const close = () => void (visible.value = false)

  async function findRefusal(title: string): Promise<string | undefined> {
    const texts = [{ text: title, label: '章节标题' }]
    const reply = await outcomeOf(api.contentModeration({ texts }))
    if (!hasSuccessCode(reply)) return refusalReason(reply, unreachableText)
    lastTitleCheckAt = Date.now()
    const [result] = listOrEmpty<ModerationResult>(replyData(reply).results)
    return isExplicitlyFalse(result?.is_compliant) ? (result?.reason ?? '') : undefined
  }

  async function submitTitle(typed: string) {
    const title = typed.trim()
    if (titleChecking.value) return
    if (!title) return showPageTip('请输入章节标题')
    if (title.length > maxTitleLength) return showPageTip(`标题最多${maxTitleLength}字`)
    const wait = secondsToWait()
    if (wait) return showPageTip(`操作太频繁，请 ${wait} 秒后重试`)
    titleChecking.value = true
    refusal.value = await findRefusal(title)
    if (refusal.value === undefined) await saveTitle(title)
    else if (!visible.value) showPageTip(['章节标题审核未通过', refusal.value].filter(Boolean).join('：'))
    titleChecking.value = false
  }

  async function saveTitle(title: string) {
    const request = api.saveWorldChapterContent({ chapter_id: currentChapterId, title })
    const texts = { refusalText: '保存失败', noReplyText: '保存失败，请稍后重试' }
    if (
      !(await reportOutcome(request, {
        ...texts,
        checkDone: () => checkSaved({ title }),
        showMessage: showAlert,
      }))
    )
      return
    Object.assign(chapter.value!, { title, chapter_title: title })
    close()
    showPageTip('标题已更新')
  }

  return { visible, titleChecking, refusal, titleCooldownSeconds, open, close, submitTitle }
}
