import { computed, ref, watch } from 'vue'
import type { IsWanted } from '@/api/quote'
import type { AiCoverRequest, PlainCoverRequest } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { chosenCoverUrl, type CoverMode, type CreationForm } from '@/components/creation/creation-form'
import { sendConfirmedRequest } from '@/composables/send-paid-request'
import { createPaidRequest, type PaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { confirmPaidCoverRemoval, coverPriceQuestion } from './paid-cover'
import { readCoverUrl } from './upload-cover-file'

export type CoverForm = Pick<
  CreationForm,
  | 'key'
  | 'cover_mode'
  | 'covers'
  | 'title'
  | 'author_name'
  | 'category'
  | 'subCategory'
  | 'gender'
  | 'idea'
  | 'template'
>

export interface CoverContext {
  form: CoverForm
  showStep: (step: 'choice' | 'result') => void
  /** Called if the service has refused to draw a cover, or if no reply has arrived. */
  onError: (error: unknown) => void
  isWanted: IsWanted
}

interface DrawnCoverOptions extends CoverContext {
  priceDialog: { title: string; confirmText?: string }
  drawByAi: (work: AiCoverRequest, paidRequest: PaidRequest) => Promise<ApiReply>
  /** Requests a plain cover. Not needed if the service adds one by itself when the work is created. */
  drawPlain?: (work: PlainCoverRequest) => Promise<ApiReply>
  onPlainError?: (error: unknown) => void
}

/** Lets the service draw the cover of a new work: by AI, which costs credits, or as a plain cover with the title. */
export function useDrawnCover({
  form,
  showStep,
  onError,
  onPlainError = onError,
  isWanted,
  priceDialog,
  ...coverRequests
}: DrawnCoverOptions) {
  const generating = ref(false)
  const aiCoverRequest = usePaidRequest(isWanted)

  /**
   * Opens the result step while the service draws a cover. If that fails, the user returns to the step in which they
   * choose the kind of cover. The previous cover is kept until the new one has arrived.
   */
  async function draw(
    coverMode: CoverMode,
    request: () => Promise<ApiReply>,
    reportFailure: (error: unknown) => void,
  ) {
    generating.value = true
    showStep('result')
    try {
      form.covers[coverMode] = readCoverUrl(await request(), '生成失败')
    } catch (error) {
      showStep('choice')
      if (isWanted()) reportFailure(error)
    } finally {
      generating.value = false
    }
  }

  function plainCoverFields() {
    const { title, author_name, category } = form
    return { title, author_name, category: category || '' }
  }
  // The plain cover is drawn from these fields, so it is outdated as soon as one of them changes.
  watch(plainCoverFields, () => void delete form.covers.default)
  const aiCoverFields = () => ({
    ...plainCoverFields(),
    sub_category: form.subCategory || '',
    gender: form.gender || '',
    idea: form.idea || '',
    template_description: form.template?.description || '',
  })

  async function removeCover() {
    const coverMode = form.cover_mode
    if (coverMode !== 'ai' || (await confirmPaidCoverRemoval())) delete form.covers[coverMode]
  }

  function requestAiCover() {
    const paidRequest = createPaidRequest({ kind: 'cover', subject: form.key, isWanted })
    const send = () => coverRequests.drawByAi(aiCoverFields(), paidRequest)
    return aiCoverRequest.confirmAndRun(
      { text: coverPriceQuestion('AI生成', form.covers.ai), paidRequest, ...priceDialog },
      () => draw('ai', () => sendConfirmedRequest(paidRequest, { send }), onError),
    )
  }

  return {
    generating,
    /**
     * The URL of the cover of the selected kind, such as the one drawn by AI. Empty if there is no such cover yet.
     */
    chosenUrl: computed(() => chosenCoverUrl(form)),
    requestAiCover,
    requestSystemCover: () =>
      draw('default', () => coverRequests.drawPlain!(plainCoverFields()), onPlainError),
    removeCover,
  }
}
