import { reactive } from 'vue'
import { api } from '@/api'
import { isReplyLost, refusalReason } from '@/api/outcomes'
import { creationRefusalKeywords } from '@/api/failure-keywords'
import type { StillWanted } from '@/api/quote'
import type { GeneratedTexts } from '@/api/records/oc-character'
import type { ApiReply } from '@/api/records/reply'
import { replyData, isRefused, listOrEmpty, readableReason, replyText } from '@/api/replies'
import { sendPaidRequest } from '@/composables/send-paid-request'
import type { PaidRequest } from '@/composables/create-paid-request'
import { showAlert } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import type { CharacterPayload, CharacterPlan } from '../plan'
import { profileTexts, type TextField } from './profile-texts'

interface Needs {
  payload: () => CharacterPayload
  isWanted: StillWanted
  show: (text: string) => void
  /** A text was paid for, or may have been. */
  onPaid: () => void
}

const failedText = '生成失败，请重试'

function textIn(reply: ApiReply<GeneratedTexts>, field: TextField) {
  const { names, ...data } = replyData(reply)
  return field === 'name'
    ? listOrEmpty<string>(names)[0]
    : data[field] || data.content || data.text || data.result
}

/** The service writes the texts of a character, each from those before it; several may be on their way. */
export function useAiTexts(plan: CharacterPlan, { payload, isWanted, show, onPaid }: Needs) {
  const running = reactive<Partial<Record<TextField, boolean>>>({})

  /** Says what has to be there first. */
  function canWrite(field: TextField) {
    const before = profileTexts.slice(
      0,
      profileTexts.findIndex((text) => text.field === field),
    )
    const missing = before.find((text) => !plan.texts[text.field])?.missing
    if (missing) void showAlert(missing)
    return !missing
  }

  function request(field: TextField, paidRequest: PaidRequest): Promise<ApiReply<GeneratedTexts>> {
    running[field] = true
    if (field === 'name') return api.aiGenerateName({ ...payload(), style: '' }, paidRequest)
    const generate_type = profileTexts.find((text) => text.field === field)!.type
    return api.aiGenerateProfile({ ...payload(), generate_type }, paidRequest)
  }

  const tell = (message: string, showMessage: () => unknown) =>
    void reportFailedRun({ message, purchaseKeywords: creationRefusalKeywords, isWanted, showMessage })

  /** Once its author has agreed to the price. */
  async function write(field: TextField, confirmPrice: () => Promise<boolean>) {
    if (running[field]) return
    try {
      const reply = await sendPaidRequest({
        kind: 'character_text',
        subject: `${plan.characterId}:${field}`,
        isWanted,
        confirmPrice,
        send: (paidRequest) => request(field, paidRequest),
      })
      const text = textIn(reply, field)
      if (text) {
        plan.texts[field] = String(text)
        plan.byAi[field] = true
        onPaid()
        return
      }
      const reason = isRefused(reply) ? replyText(reply, failedText) : '生成结果为空，请重试'
      tell(reason, () => show(reason))
    } catch (failure: any) {
      if (!running[field]) return
      const isLost = isReplyLost(failure)
      // A price that was declined ends here as well, and has no reason to tell.
      const reason = failure?.response ? refusalReason(failure, failedText) : failedText
      tell(failure?.message ?? '', () => (isLost ? showAlert(readableReason(failure)) : show(reason)))
      if (isLost) onPaid()
    } finally {
      running[field] = false
    }
  }

  return { running, canWrite, write }
}
