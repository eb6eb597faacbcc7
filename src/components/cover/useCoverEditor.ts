import { computed, ref, shallowRef } from 'vue'
import { cancelledText, type PurchaseKeywords } from '@/api/failure-keywords'
import { asFreeRequest, type RequestTracker, type IsWanted } from '@/api/quote'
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
import { servicePictureUrl } from '@/shell/asset-url'
import { ensureLogin } from '@/shell/ensure-login'
import { reportFailedRun } from '@/shell/report-failed-run'
import type { Box } from './crop-box'
import { cropToCover } from './crop-to-cover'
import { coverPriceQuestion } from './paid-cover'
import { readCoverUrl } from './upload-cover-file'
import type { NewCover } from './update-work-cover'
import { usePicturePicker, type PickerRules } from './usePicturePicker'

/**
 * The data from which the service draws a cover: one request for an AI cover (`ai`), and one for a plain cover with
 * the title (`default`).
 */
export type CoverRequests = Record<Exclude<CoverMode, 'upload'>, CoverRequest>

/** Options of `useCoverEditor`. Novels and short stories pass different ones. */
export interface CoverEditorOptions {
  workId: Id
  /** Title and button of the dialog in which the user agrees to pay credits for an AI cover. */
  priceDialog: { title: string; confirmText: string }
  generate: (request: CoverRequest, paidRequest: RequestTracker) => Promise<ApiReply>
  /** Returns the text that tells the user why no cover was drawn. `failure` is a text or the error of the request. */
  failureTextOf: (failure: any) => string
  /** Resolves with a text for the user if the cover could not be saved, otherwise with undefined. */
  save: (cover: NewCover) => Promise<string | undefined>
  showMessage: (text: string) => void
  /** If the refusal of a cover contains one of these keywords, the user is offered credits or a membership. */
  purchaseKeywords: PurchaseKeywords
  picker?: PickerRules
  /** Uses a picture from the phone as it is, without opening the cropping dialog. */
  skipsCropping?: boolean
}

type NewCovers = Partial<Record<CoverMode, NewCover & { drawnFor?: string }>>

/** The covers that the user has not saved yet, as they are stored on the device. */
export interface CoverDraft {
  mode: CoverMode
  covers: NewCovers
}

/** Longer data URLs are not stored on the device, where they would use up the space for the texts of the user. */
const maxStoredLength = 1_000_000

/**
 * The state of the sheet in which the user replaces the cover of an existing work. The cover can be drawn by AI, made
 * from the title (`default`), or uploaded. The newest cover of each kind is kept until one of them is saved.
 *
 * This state outlives the page, since a paid cover may arrive after the user has left.
 */
export function useCoverEditor(draft: Partial<CoverDraft> | null, options: CoverEditorOptions) {
  const { showMessage, purchaseKeywords, skipsCropping = false } = options
  const { isOpened, open: show, close: closeCoverEditor, isStillWanted, isVisible } = useWizardVisibility()
  const mode = ref(draft?.mode ?? 'ai')
  const covers = shallowRef<NewCovers>(draft?.covers ?? {})
  /** The unsaved cover of the selected kind: drawn by AI, made from the title, or uploaded. */
  const cover = computed(() => covers.value[mode.value])
  const generatingMode = ref<keyof CoverRequests>()
  const saving = ref(false)
  const isOver = ref(false)
  const cropSource = shallowRef<LocalPicture | null>(null)
  const { isPhotoNoteShown, pickPicture } = usePicturePicker(options.picker)

  const aiCoverRequest = usePaidRequest(isVisible)

  function open(isPageMounted: IsWanted) {
    if (!cover.value) mode.value = 'ai'
    show(isPageMounted)
  }

  /** Keeps a new cover and selects its kind, since the user may have selected another kind while waiting. */
  function setCover(coverMode: CoverMode, cover: NewCovers[CoverMode]) {
    covers.value = { ...covers.value, [coverMode]: cover }
    mode.value = coverMode
  }

  /**
   * Removes the plain cover (the one that is made without AI) if the title or the author has changed since, because
   * both are written on this cover.
   */
  function removeOutdatedCover(request: CoverRequest) {
    const { default: plain, ...others } = covers.value
    if (plain && plain.drawnFor !== JSON.stringify(request)) covers.value = others
  }

  /** Requests a cover from the service. Only AI covers need a `paidRequest`, because the others are free. */
  async function requestCover(
    coverMode: keyof CoverRequests,
    requests: CoverRequests,
    paidRequest?: PaidRequest,
  ) {
    generatingMode.value = coverMode
    const send = (paidRequest: RequestTracker) => options.generate(requests[coverMode], paidRequest)
    try {
      const reply = await (paidRequest
        ? sendConfirmedRequest(paidRequest, { send })
        : send(asFreeRequest(isVisible)))
      const image = servicePictureUrl(readCoverUrl(reply, '生成失败'))
      setCover(coverMode, { image, isOwn: false, drawnFor: JSON.stringify(requests[coverMode]) })
    } catch (failure) {
      const message = options.failureTextOf(failure)
      // A request may also fail because it was cancelled before it was sent. The user is only told about this while
      // the sheet is open. Other failures are shown as long as the page is open.
      const isWanted = message === cancelledText ? isVisible : isStillWanted
      void reportFailedRun({ message, purchaseKeywords, isWanted, showMessage })
    } finally {
      generatingMode.value = undefined
    }
  }

  /** Makes another cover of the selected kind. The previous one is kept until the new one has arrived. */
  function makeNewCover(requests: CoverRequests) {
    if (generatingMode.value || saving.value) return
    if (mode.value === 'upload') void pickCoverImage()
    else if (mode.value === 'default') void requestCover('default', requests)
    else {
      const text = coverPriceQuestion('智能生成', covers.value.ai)
      const paidRequest = createPaidRequest({ kind: 'cover', subject: options.workId, isWanted: isVisible })
      void aiCoverRequest.confirmAndRun({ ...options.priceDialog, text, paidRequest }, () =>
        requestCover('ai', requests, paidRequest),
      )
    }
  }

  async function setUploadedCover(blob: Blob) {
    setCover('upload', { image: `data:${blob.type};base64,${await toBase64(blob)}`, isOwn: true })
  }

  async function pickCoverImage() {
    const picture = await pickPicture()
    if (!picture || !isVisible()) return
    if (skipsCropping) await setUploadedCover(picture.blob)
    else cropSource.value = picture
  }

  const closeCropper = () => void (cropSource.value = null)

  async function confirmCrop(cropArea: Box) {
    const picture = cropSource.value
    if (!picture) return
    const { blob } = await cropToCover(picture, cropArea)
    if (cropSource.value !== picture) return
    await setUploadedCover(blob)
    closeCropper()
  }

  async function save() {
    if (!cover.value || generatingMode.value || saving.value) return
    saving.value = true
    showLoading('保存中...')
    const problem = await options.save(cover.value)
    saving.value = false
    isOver.value = !problem
    if (!isStillWanted()) return
    hideLoading()
    if (!problem) {
      closeCoverEditor()
      showToast({ title: '封面修改成功', icon: 'success' })
    } else if (await ensureLogin()) showMessage(problem)
  }

  const unsavedDraft = computed<CoverDraft | null>(() => {
    const storableCovers = Object.entries(covers.value).filter(
      ([, { image }]) => image.length < maxStoredLength,
    )
    return storableCovers.length ? { mode: mode.value, covers: Object.fromEntries(storableCovers) } : null
  })

  return {
    isOpened,
    mode,
    cover,
    generatingMode,
    saving,
    isOver,
    unsavedDraft,
    cropSource,
    isPhotoNoteShown,
    open,
    closeCoverEditor,
    makeNewCover,
    closeCropper,
    confirmCrop,
    removeOutdatedCover,
    save,
  }
}

export type CoverEditor = ReturnType<typeof useCoverEditor>
