import { markRaw } from 'vue'
import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import { recordIn, replyText } from '@/api/replies'
import { imageIn, type ImageOutcome } from '@/composables/useImageTask'
import { stepOf, type CharacterPayload, type CharacterPlan } from '../plan'

const failedText = '生成失败，请重试'
const unansweredText = '网络中断，立绘可能已开始生成，请先核对字包余额'

/**
 * The service paints the character for minutes, and is paid when it begins. A former portrait stays until the new one
 * is there.
 */
export function usePainting(
  plan: CharacterPlan,
  { payload, onPaid }: { payload: () => CharacterPayload; onPaid: () => void },
) {
  function fail(text: string, reason = text) {
    plan.painting = null
    plan.step = stepOf.look
    plan.problem = { text, reason }
  }

  function take(data: Record<string, any>) {
    const url = imageIn(data) || data.portrait_url
    if (!url) return fail(failedText)
    plan.portrait = { url, payload: plan.painting!.payload }
    plan.painting = null
    plan.step = stepOf.preview
  }

  async function begin(sent: CharacterPayload) {
    const { character_id } = sent
    if (plan.portrait) {
      plan.portrait.isSaved = false
      await api.reEditCharacter({ character_id }).catch(() => {})
    }
    const answer = await api.generatePortrait({ ...sent, async: true }).then(
      (reply) => ({ reply, text: `生成失败，请重试（错误码 ${reply?.code ?? '未知'}）` }),
      (reply) => ({ reply, text: failedText }),
    )
    const { reply, text } = answer
    if (isUnanswered(reply)) return fail(unansweredText)
    const data = recordIn(reply.data ?? reply)
    if (imageIn(data) || data.status === 'SUCCEEDED') take(data)
    else if (data.task_id) plan.painting!.taskId = data.task_id
    else fail(text, replyText(reply, text))
  }

  async function start() {
    if (plan.painting) return
    const sent = markRaw(payload())
    plan.painting = { payload: sent, since: Date.now() }
    plan.step = stepOf.painting
    await begin(sent)
  }

  /** Of the task that the page has waited for. */
  function end(outcome: ImageOutcome) {
    if (outcome.ok) {
      take(outcome.data)
      onPaid()
    } else if (outcome.isGone) fail(outcome.error)
    else fail(outcome.error ? `生成失败：${outcome.error}` : failedText, outcome.error)
  }

  // The app was closed before the service had answered.
  if (plan.painting && !plan.painting.taskId) fail(unansweredText)

  return { start, end }
}
