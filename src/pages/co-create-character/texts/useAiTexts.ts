import { reactive } from 'vue'
import { api } from '@/api'
import { isReplyLost, refusalReason } from '@/api/outcomes'
import { creationRefusalKeywords } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import type { GeneratedTexts } from '@/api/records/oc-character'
import type { ApiReply } from '@/api/records/reply'
import { replyData, isRefused, listOrEmpty, readableReason, replyText } from '@/api/replies'
import { sendPaidRequest } from '@/composables/send-paid-request'
import type { PaidRequest } from '@/composables/create-paid-request'
import { showAlert } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import type { CharacterPayload, CharacterPlan } from '../plan'
import { profileFields, type ProfileTextName } from './profile-texts'

interface Options {
  buildPayload: () => CharacterPayload
  isWanted: IsWanted
  showMessage: (text: string) => void
  /** Called when the user was charged for a text, or may have been. */
  onCreditsChanged: () => void
}

const failedText = '生成失败，请重试'

function textIn(reply: ApiReply<GeneratedTexts>, field: ProfileTextName) {
  const { names, ...data } = replyData(reply)
  return field === 'name'
    ? listOrEmpty<string>(names)[0]
    : data[field] || data.content || data.text || data.result
}

/**
 * Lets AI write the texts of a character, such as the name and the personality. AI bases each text on those above it
 * in the form, so the user has to fill in those first.
 */
export function useAiTexts(
  plan: CharacterPlan,
  { buildPayload, isWanted, showMessage, onCreditsChanged }: Options,
) {
  const runningFields = reactive<Partial<Record<ProfileTextName, boolean>>>({})

  /**
   * Returns whether all texts above this one in the form are filled in. If one is missing, the user is told which.
   */
  function checkEarlierTexts(field: ProfileTextName) {
    const earlierFields = profileFields.slice(
      0,
      profileFields.findIndex((text) => text.field === field),
    )
    const missingAlert = earlierFields.find((text) => !plan.texts[text.field])?.missingAlert
    if (missingAlert) void showAlert(missingAlert)
    return !missingAlert
  }

  function requestText(field: ProfileTextName, paidRequest: PaidRequest): Promise<ApiReply<GeneratedTexts>> {
    runningFields[field] = true
    if (field === 'name') return api.aiGenerateName({ ...buildPayload(), style: '' }, paidRequest)
    const generate_type = profileFields.find((text) => text.field === field)!.generateType
    return api.aiGenerateProfile({ ...buildPayload(), generate_type }, paidRequest)
  }

  const reportFailure = (message: string, showReason: () => unknown) =>
    void reportFailedRun({
      message,
      purchaseKeywords: creationRefusalKeywords,
      isWanted,
      showMessage: showReason,
    })

  async function generate(field: ProfileTextName, confirmPrice: () => Promise<boolean>) {
    if (runningFields[field]) return
    try {
      const reply = await sendPaidRequest({
        kind: 'character_text',
        subject: `${plan.characterId}:${field}`,
        isWanted,
        confirmPrice,
        send: (paidRequest) => requestText(field, paidRequest),
      })
      const text = textIn(reply, field)
      if (text) {
        plan.texts[field] = String(text)
        plan.byAi[field] = true
        onCreditsChanged()
        return
      }
      const reason = isRefused(reply) ? replyText(reply, failedText) : '生成结果为空，请重试'
      reportFailure(reason, () => showMessage(reason))
    } catch (failure: any) {
      if (!runningFields[field]) return
      const isLost = isReplyLost(failure)
      // Only a failure with a `response` contains a reason from the service. There is no response if nothing was
      // sent, for example because the user has declined the price.
      const reason = failure?.response ? refusalReason(failure, failedText) : failedText
      reportFailure(failure?.message ?? '', () =>
        isLost ? showAlert(readableReason(failure)) : showMessage(reason),
      )
      if (isLost) onCreditsChanged()
    } finally {
      runningFields[field] = false
    }
  }

  return { runningFields, checkEarlierTexts, generate }
}
