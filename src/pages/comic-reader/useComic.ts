import { ref, shallowRef } from 'vue'
import { isForbiddenOrGone, outcomeOf } from '@/api/outcomes'
import { SERVICE_ORIGIN } from '@/api/origin'
import type { ApiReply } from '@/api/records/reply'
import {
  isSuccess,
  isExplicitlyFalse,
  listOrEmpty,
  readableReason,
  recordOrEmpty,
  replyText,
} from '@/api/replies'
import { sendPaidRequest } from '@/composables/send-paid-request'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { showAlert } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken, trackLoginExpiry } from '@/shell/login-gates'
import { plainEndpoint } from '@/shell/plain-endpoint'
import { defaultUnknownText } from '@/shell/report-outcome'

const { get, post } = plainEndpoint('comic.php')
const fetchChapterAccess = (chapter_id: string) => get('get_chapter_access', { chapter_id })
const fetchChapterComic = (chapter_id: string) => get('get_chapter_comic', { chapter_id })
const postUnlockChapter = (chapter_id: string) => post('unlock_chapter', { chapter_id })

const defaultPrice = 1000
const unknownOutcome = new Error(defaultUnknownText)

interface ComicReply {
  need_unlock?: boolean | number
  price?: number | string
  has_comic?: boolean | number
  panels?: { image_url?: string }[]
  comic?: { title?: string }
}

/** Returns the fields of a reply. If the service replied with an error status, they are in the error's `response`. */
function fieldsOf(outcome: ApiReply): ComicReply {
  const body = recordOrEmpty(outcome instanceof Error ? outcome.response?.data : outcome)
  return { ...body, ...recordOrEmpty(body.data) }
}

const isLocked = (outcome: ApiReply) =>
  Boolean(fieldsOf(outcome).need_unlock) ||
  [outcome?.code, outcome?.response?.status].some((code) => Number(code) === 402)

function pictureUrl(path: unknown) {
  const address = String(path ?? '')
  const isComplete = !address || /^https?:/i.test(address)
  return isComplete ? address : `${SERVICE_ORIGIN}/${address.replace(/^\/+/, '')}`
}

function reportFailure(outcome: ApiReply) {
  if (!(outcome instanceof Error)) return showToast(replyText(outcome, '解锁失败'))
  const reason = readableReason(fieldsOf(outcome)) || readableReason(outcome)
  const title = outcome === unknownOutcome ? '提示' : '解锁失败'
  void showAlert(reason || '解锁失败，请稍后重试', { title, confirmText: '知道了' })
}

/** Loads the comic of a chapter. If the chapter is locked, the user can pay for it here. */
export function useComic() {
  const state = ref<'loading' | 'failed' | 'locked' | 'open'>('loading')
  const title = ref('')
  const pictureUrls = shallowRef<string[]>([])
  const failureReason = ref('')
  const canRetry = ref(false)
  const price = ref(defaultPrice)
  const unlocking = ref(false)
  let chapter_id = ''

  function fail(why: string, isPermanent: boolean) {
    failureReason.value = why
    canRetry.value = !isPermanent
    state.value = 'failed'
  }

  function showPrice(outcome: ApiReply) {
    price.value = Number(fieldsOf(outcome).price) || defaultPrice
    state.value = 'locked'
  }

  async function load() {
    state.value = 'loading'
    const outcome = await outcomeOf(fetchChapterComic(chapter_id))
    if (isLocked(outcome)) return showPrice(outcome)
    const fields = fieldsOf(outcome)
    if (!isSuccess(outcome)) return fail(readableReason(fields) || '漫画加载失败', isForbiddenOrGone(outcome))
    const rows = isExplicitlyFalse(fields.has_comic) ? [] : listOrEmpty(fields.panels)
    pictureUrls.value = rows.map(({ image_url }) => pictureUrl(image_url))
    title.value = String(recordOrEmpty(fields.comic).title ?? '')
    state.value = 'open'
  }

  /**
   * Opens the comic, or shows the price if the chapter is locked. If this check fails, the comic is loaded anyway,
   * because `load` also notices a locked chapter.
   */
  async function open(chapterId = chapter_id) {
    chapter_id = chapterId
    if (!chapter_id) return fail('缺少章节参数', true)
    state.value = 'loading'
    const access: ApiReply = await fetchChapterAccess(chapter_id).catch(() => ({}))
    if (fieldsOf(access).need_unlock) showPrice(access)
    else await load()
  }
  // The user may have unlocked the chapter earlier, and was only signed out.
  onAppEvent('loginSuccess', () => {
    if (state.value === 'locked') void open()
  })

  async function findUnlockedAccess() {
    const access = await fetchChapterAccess(chapter_id).catch(() => null)
    if (!isSuccess(access)) throw unknownOutcome
    return isLocked(access!) ? undefined : access!
  }

  async function unlock() {
    if (unlocking.value) return
    if (!hasLoginToken()) return void confirmLogin('解锁', { returnsToPage: true })
    unlocking.value = true
    const request = sendPaidRequest({
      kind: 'unlocked-comic',
      subject: chapter_id,
      isWanted: () => true,
      send(paidRequest) {
        paidRequest.markSent()
        return postUnlockChapter(chapter_id)
      },
      findResult: findUnlockedAccess,
      isRetryFree: true,
    })
    const isReportedByLogin = trackLoginExpiry()
    const outcome = await outcomeOf(request)
    if (isSuccess(outcome)) await load()
    else if (!isReportedByLogin(outcome)) reportFailure(outcome)
    unlocking.value = false
  }

  return { state, title, pictureUrls, failureReason, canRetry, price, unlocking, open, unlock }
}
