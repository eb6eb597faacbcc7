import { markRaw } from 'vue'
import { api } from '@/api'
import { isReplyLost, mayBeCharged, outcomeOf, refusalReason } from '@/api/outcomes'
import { maybeChargedText, networkText } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import type { ImageTask } from '@/api/records/image-task'
import { replyData, isRefused, replyText } from '@/api/replies'
import { createPaidRequest } from '@/composables/create-paid-request'
import { imageUrlIn, type ImageOutcome } from '@/composables/useImageTask'
import { steps, type CharacterPayload, type CharacterPlan } from '../plan'

interface Options {
  buildPayload: () => CharacterPayload
  isWanted: IsWanted
  onCreditsChanged: () => void
}

const failedText = '生成失败，请重试'

/**
 * Generates the portrait of a character. The service takes some minutes, and charges the user at the beginning. The
 * previous portrait is kept until the new one has arrived.
 */
export function usePortraitGeneration(
  plan: CharacterPlan,
  { buildPayload, isWanted, onCreditsChanged }: Options,
) {
  const newPaidRequest = () => createPaidRequest({ kind: 'portrait', subject: plan.characterId, isWanted })

  function fail(text: string, reason = text) {
    plan.painting = null
    plan.step = steps.look
    plan.problem = { text, reason }
  }

  function showPortrait(data: ImageTask) {
    const url = imageUrlIn(data) || data.portrait_url
    if (!url) return fail(failedText)
    plan.portrait = { url, payload: plan.painting!.payload }
    plan.painting = null
    plan.step = steps.preview
  }

  async function sendRequest(payload: CharacterPayload) {
    const { character_id } = payload
    if (plan.portrait) {
      plan.portrait.isSaved = false
      await api.reEditCharacter({ character_id }).catch(() => {})
    }
    const paidRequest = newPaidRequest()
    paidRequest.markSent()
    const reply = await outcomeOf(api.generatePortrait({ ...payload, async: true }))
    const text =
      reply instanceof Error
        ? refusalReason(reply, failedText)
        : `${failedText}（错误码 ${reply?.code ?? '未知'}）`
    if (isReplyLost(reply)) return fail(paidRequest.isPending() ? maybeChargedText : networkText)
    const data = replyData(reply)
    // After a server error, the service may still draw the portrait and charge the user. So do not mark the request
    // as replied then: while it is pending, the user is warned before sending another one.
    if (data.task_id || !mayBeCharged(reply))
      paidRequest.markReplied(Boolean(data.task_id) || !isRefused(reply))
    if (imageUrlIn(data) || data.status === 'SUCCEEDED') showPortrait(data)
    else if (data.task_id) plan.painting!.taskId = data.task_id
    else fail(text, replyText(reply, text))
  }

  async function start() {
    if (plan.painting) return
    const payload = markRaw(buildPayload())
    plan.painting = { payload, since: Date.now() }
    plan.step = steps.painting
    await sendRequest(payload)
  }

  /** Ends the generation: shows the finished portrait, or returns to the editor and stores why it has failed. */
  function finish(outcome: ImageOutcome) {
    if (outcome.ok) {
      showPortrait(outcome.data)
      onCreditsChanged()
    } else if (outcome.isGone) fail(outcome.error)
    else fail(outcome.error ? `生成失败：${outcome.error}` : failedText, outcome.error)
  }

  // The app was closed before the service had replied, so there is no task to wait for.
  if (plan.painting && !plan.painting.taskId)
    fail(newPaidRequest().oldestPending() ? maybeChargedText : failedText)

  return { confirmRetry: () => newPaidRequest().confirmRetry(), start, finish }
}
