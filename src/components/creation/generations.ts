import { api } from '@/api'
import { incompleteText } from '@/api/failure-keywords'
import { sendConfirmedRequest } from '@/composables/send-paid-request'
import type { PaidRequest } from '@/composables/create-paid-request'
import { emptyTemplateChoice, type CreationForm } from './creation-form'
import { mergeTemplatePiece } from './template-choice'

/** Of a stream that is read to its end. It throws when nothing of use has come. */
const readPaid = (paidRequest: PaidRequest, read: () => Promise<void>) =>
  sendConfirmedRequest(paidRequest, {
    async send() {
      paidRequest.markSent()
      await read()
      return { code: 200 }
    },
  })

/** Has a template chosen for the idea. The former one stays until then, and after a run that failed. */
export async function generateTemplate(form: CreationForm, paidRequest: PaidRequest) {
  const { template, template_id, category, subCategory, template_data } = form
  let choice = emptyTemplateChoice()
  try {
    await readPaid(paidRequest, async () => {
      await api.autoSelectTemplateStream({ idea: form.idea, gender: form.gender }, (piece) => {
        choice = mergeTemplatePiece(choice, piece)
        if (choice.template) Object.assign(form, choice)
      })
      if (!choice.template) throw new Error(incompleteText)
    })
  } catch (failure) {
    if (template) Object.assign(form, { template, template_id, category, subCategory, template_data })
    throw failure
  }
}

const aboutNovel = ({ idea, template_id, template_data, gender }: CreationForm) => ({
  idea,
  template_id,
  template_data,
  gender,
})

/**
 * Has the work named, piece by piece, after what is told about it. The former title stays until then, and after a run
 * that failed.
 */
export async function generateTitle(
  form: CreationForm,
  paidRequest: PaidRequest,
  { about = aboutNovel(form) as object, emptyText = incompleteText } = {},
) {
  const { title: former } = form
  let title = ''
  try {
    await readPaid(paidRequest, async () => {
      await api.generateTitleStream(about, (piece) => {
        title += piece
        form.title = title
      })
      if (!title.trim()) throw new Error(emptyText)
    })
    form.title = title.trim()
  } catch (failure) {
    if (former) form.title = former
    throw failure
  }
}
