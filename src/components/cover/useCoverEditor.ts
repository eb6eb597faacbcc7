import { computed, ref, shallowRef } from 'vue'
import { cancelledText, type PurchaseKeywords } from '@/api/failure-keywords'
import { untracked, type TrackedRequest, type StillWanted } from '@/api/quote'
import type { CoverRequest } from '@/api/records/novel'
import type { ApiReply, Id } from '@/api/records/reply'
import type { CoverMode } from '@/components/creation/creation-form'
import { sendConfirmedRequest } from '@/composables/send-paid-request'
import { createPaidRequest, type PaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useWizardVisibility } from '@/composables/useWizardVisibility'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { toBase64 } from '@/platform/local-file'
import type { LocalPicture } from '@/platform/pictures'
import { resolveCoverUrl } from '@/shell/asset-url'
import { checkLogin } from '@/shell/check-login'
import { reportFailedRun } from '@/shell/report-failed-run'
import type { Box } from './crop-box'
import { cutCover } from './cut-cover'
import { priceOfCover } from './paid-cover'
import { readCoverUrl } from './upload-cover-file'
import type { NewCover } from './update-work-cover'
import { usePicturePicker, type PickerRules } from './usePicturePicker'

/** What the service is asked for, by the way in which it makes a cover. */
export type CoverRequests = Record<Exclude<CoverMode, 'upload'>, CoverRequest>

/** What each page does in its own way. */
export interface CoverRules {
  workId: Id
  /** Before an AI cover, which has its price. */
  question: { title: string; confirmText: string }
  draw: (request: CoverRequest, paidRequest: TrackedRequest) => Promise<ApiReply>
  /** Why there is no cover: a text, or whatever the request has come to. */
  reasonOf: (failure: any) => string
  /** Resolves with the text that says why the work has not got its cover, and with nothing when it has. */
  save: (cover: NewCover) => Promise<string | undefined>
  say: (text: string) => void
  /** Which purchase a refused cover leads to. */
  purchaseKeywords: PurchaseKeywords
  picker?: PickerRules
  /** A picture of the author's own becomes the cover as it is. */
  skipsCropping?: boolean
}

type NewCovers = Partial<Record<CoverMode, NewCover & { drawnFor?: string }>>

/** What the device keeps of them. */
export interface CoverDraft {
  mode: CoverMode
  covers: NewCovers
}

/** More would take the device's room from the author's texts. */
const largestKept = 1_000_000

/**
 * A work's way to another cover. Each way's newest one waits here until the work has a cover. It outlives the page it
 * stands on: what was paid for arrives also while its author is elsewhere.
 */
export function useCoverEditor(draft: Partial<CoverDraft> | null, rules: CoverRules) {
  const { say: showMessage, purchaseKeywords, skipsCropping = false } = rules
  const { shown, open: show, close, isPageOpen, isVisible } = useWizardVisibility()
  const mode = ref(draft?.mode ?? 'ai')
  const covers = shallowRef<NewCovers>(draft?.covers ?? {})
  /** Of the chosen way. */
  const cover = computed(() => covers.value[mode.value])
  /** How the service is making one. */
  const making = ref<keyof CoverRequests>()
  const saving = ref(false)
  const isOver = ref(false)
  const cropSource = shallowRef<LocalPicture | null>(null)
  const { noteShown, pickPicture } = usePicturePicker(rules.picker)

  const aiRun = usePaidRequest(isVisible)

  function open(isOpen: StillWanted) {
    if (!cover.value) mode.value = 'ai'
    show(isOpen)
  }

  /** It is shown, whichever way its author has looked at meanwhile. */
  function take(way: CoverMode, cover: NewCovers[CoverMode]) {
    covers.value = { ...covers.value, [way]: cover }
    mode.value = way
  }

  /** The plain cover shows the title and the author, which may have changed since. */
  function dropOutdated(request: CoverRequest) {
    const { default: plain, ...others } = covers.value
    if (plain && plain.drawnFor !== JSON.stringify(request)) covers.value = others
  }

  /** Only one by AI has a price, and an order. */
  async function requestCover(way: keyof CoverRequests, requests: CoverRequests, paidRequest?: PaidRequest) {
    making.value = way
    const send = (paidRequest: TrackedRequest) => rules.draw(requests[way], paidRequest)
    try {
      const reply = await (paidRequest
        ? sendConfirmedRequest(paidRequest, { send })
        : send(untracked(isVisible)))
      const image = resolveCoverUrl(readCoverUrl(reply, '生成失败'))
      take(way, { image, isOwn: false, drawnFor: JSON.stringify(requests[way]) })
    } catch (failure) {
      const message = rules.reasonOf(failure)
      // Whoever closed the window over the price has answered it.
      const isWanted = message === cancelledText ? isVisible : isPageOpen
      void reportFailedRun({ message, purchaseKeywords, isWanted, showMessage })
    } finally {
      making.value = undefined
    }
  }

  /** In the chosen way. The former one stays until then. */
  function renew(requests: CoverRequests) {
    if (making.value || saving.value) return
    if (mode.value === 'upload') void pickCoverImage()
    else if (mode.value === 'default') void requestCover('default', requests)
    else {
      const text = priceOfCover('智能生成', covers.value.ai)
      const paidRequest = createPaidRequest({ kind: 'cover', subject: rules.workId, isWanted: isVisible })
      void aiRun.confirmAndRun({ ...rules.question, text, paidRequest }, () =>
        requestCover('ai', requests, paidRequest),
      )
    }
  }

  async function takePicture(blob: Blob) {
    take('upload', { image: `data:${blob.type};base64,${await toBase64(blob)}`, isOwn: true })
  }

  async function pickCoverImage() {
    const picture = await pickPicture()
    if (!picture || !isVisible()) return
    if (skipsCropping) await takePicture(picture.blob)
    else cropSource.value = picture
  }

  const closeCropper = () => void (cropSource.value = null)

  async function takePart(part: Box) {
    const source = cropSource.value
    if (!source) return
    const { blob } = await cutCover(source, part)
    if (cropSource.value !== source) return
    await takePicture(blob)
    closeCropper()
  }

  async function save() {
    if (!cover.value || making.value || saving.value) return
    saving.value = true
    showLoading('保存中...')
    const problem = await rules.save(cover.value)
    saving.value = false
    isOver.value = !problem
    if (!isPageOpen()) return
    hideLoading()
    if (!problem) {
      close()
      showToast({ title: '封面修改成功', icon: 'success' })
    } else if (await checkLogin()) showMessage(problem)
  }

  const unsaved = computed<CoverDraft | null>(() => {
    const kept = Object.entries(covers.value).filter(([, { image }]) => image.length < largestKept)
    return kept.length ? { mode: mode.value, covers: Object.fromEntries(kept) } : null
  })

  return {
    shown,
    mode,
    cover,
    making,
    saving,
    isOver,
    unsaved,
    cropSource,
    noteShown,
    open,
    close,
    renew,
    closeCropper,
    takePart,
    dropOutdated,
    save,
  }
}

export type CoverEditor = ReturnType<typeof useCoverEditor>
