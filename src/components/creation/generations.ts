import { api } from '@/api'
import { incompleteResultText } from '@/api/failure-keywords'
import { sendConfirmedRequest } from '@/composables/send-paid-request'
import type { PaidRequest } from '@/composables/create-paid-request'
import { emptyTemplateChoice, type CreationForm } from './creation-form'
import { mergeTemplatePiece } from './template-choice'

/**
 * Sends a paid request whose result is a stream. `read` resolves when the stream ends, and throws if it contained no
 * usable result.
 */
const sendPaidStream = (paidRequest: PaidRequest, read: () => Promise<void>) =>
  sendConfirmedRequest(paidRequest, {
    async send() {
      paidRequest.markSent()
      await read()
      return { code: 200 }
    },
  })

/**
 * Generates a template for the idea. The new template arrives in pieces, and replaces the previous one in the form
 * before it is complete. If the rest does not arrive, the previous template is restored.
 */
export async function generateTemplate(form: CreationForm, paidRequest: PaidRequest) {
  const { template, template_id, category, subCategory, template_data } = form
  let choice = emptyTemplateChoice()
  try {
    await sendPaidStream(paidRequest, async () => {
      await api.autoSelectTemplateStream({ idea: form.idea, gender: form.gender }, (piece) => {
        choice = mergeTemplatePiece(choice, piece)
        if (choice.template) Object.assign(form, choice)
      })
      if (!choice.template) throw new Error(incompleteResultText)
    })
  } catch (failure) {
    if (template) Object.assign(form, { template, template_id, category, subCategory, template_data })
    throw failure
  }
}

const novelFields = ({ idea, template_id, template_data, gender }: CreationForm) => ({
  idea,
  template_id,
  template_data,
  gender,
})

/**
 * Generates a title, which appears in the form piece by piece. If AI fails, the previous title is restored. `about`
 * holds the fields from which AI makes the title, and `emptyText` is the error if no title arrives.
 */
export async function generateTitle(
  form: CreationForm,
  paidRequest: PaidRequest,
  { about = novelFields(form) as object, emptyText = incompleteResultText } = {},
) {
  const { title: previousTitle } = form
  let title = ''
  try {
    await sendPaidStream(paidRequest, async () => {
      await api.generateTitleStream(about, (piece) => {
        title += piece
        form.title = title
      })
      if (!title.trim()) throw new Error(emptyText)
    })
    form.title = title.trim()
  } catch (failure) {
    if (previousTitle) form.title = previousTitle
    throw failure
  }
}
