import { computed, ref, watch } from 'vue'
import type { StillWanted } from '@/api/quote'
import type { DescribedWork, TitledWork } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { chosenCover, type CoverMode, type CreationForm } from '@/components/creation/creation-form'
import { sendConfirmedRequest } from '@/composables/send-paid-request'
import { createPaidRequest, type PaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { confirmPaidCoverRemoval, priceOfCover } from './paid-cover'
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

export interface CoverOptions {
  form: CoverForm
  onStep: (step: 'choice' | 'result') => void
  /** A cover that was refused or did not arrive. */
  onError: (error: unknown) => void
  isWanted: StillWanted
}

interface Drawing extends CoverOptions {
  question: { title: string; confirmText?: string }
  drawByAi: (work: DescribedWork, paidRequest: PaidRequest) => Promise<ApiReply>
  /** Left out where the service gives a plain cover by itself. */
  drawPlain?: (work: TitledWork) => Promise<ApiReply>
  onPlainError?: (error: unknown) => void
}

/** A cover that the service draws: by AI, which has its price, or of the work's title. */
export function useDrawnCover({
  form,
  onStep,
  onError,
  onPlainError = onError,
  isWanted,
  question,
  ...service
}: Drawing) {
  const generating = ref(false)
  const aiRun = usePaidRequest(isWanted)

  /** The former cover stays until the new one has arrived. */
  async function draw(
    way: CoverMode,
    request: () => Promise<ApiReply>,
    reportFailure: (error: unknown) => void,
  ) {
    generating.value = true
    onStep('result')
    try {
      form.covers[way] = readCoverUrl(await request(), '生成失败')
    } catch (error) {
      onStep('choice')
      if (isWanted()) reportFailure(error)
    } finally {
      generating.value = false
    }
  }

  function titleWork() {
    const { title, author_name, category } = form
    return { title, author_name, category: category || '' }
  }
  // The plain cover shows them.
  watch(titleWork, () => void delete form.covers.default)
  const wholeWork = () => ({
    ...titleWork(),
    sub_category: form.subCategory || '',
    gender: form.gender || '',
    idea: form.idea || '',
    template_description: form.template?.description || '',
  })

  async function removeCover() {
    const way = form.cover_mode
    if (way !== 'ai' || (await confirmPaidCoverRemoval())) delete form.covers[way]
  }

  function drawByAi() {
    const paidRequest = createPaidRequest({ kind: 'cover', subject: form.key, isWanted })
    const send = () => service.drawByAi(wholeWork(), paidRequest)
    return aiRun.confirmAndRun(
      { text: priceOfCover('AI生成', form.covers.ai), paidRequest, ...question },
      () => draw('ai', () => sendConfirmedRequest(paidRequest, { send }), onError),
    )
  }

  return {
    generating,
    /** What the work would get now. */
    chosen: computed(() => chosenCover(form)),
    drawByAi,
    drawPlain: () => draw('default', () => service.drawPlain!(titleWork()), onPlainError),
    removeCover,
  }
}
