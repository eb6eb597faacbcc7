import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import type { StillWanted } from '@/api/quote'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, readableReason } from '@/api/replies'
import { worldIdOf, type WorldPlan } from '../plan'
import { storedWorld } from '../result/stored-world'

/** By world, also for a page that its author has left. */
const underWay = new Map<Id | null, Promise<unknown>>()

/** Settles once the service has written what it was asked for; undefined when nothing is on its way. */
export const textUnderWay = (plan: WorldPlan) => underWay.get(worldIdOf(plan))

/** A text that was written, and paid, and whose way here broke off. */
export async function fetchLost(plan: WorldPlan): Promise<ApiReply | undefined> {
  if (!plan.unanswered.text) return undefined
  const { description = '' } = await storedWorld(plan)
  const isNew = description.trim() && description.trim() !== plan.creationResult.description?.trim()
  return isNew ? { code: 200, data: { description } } : undefined
}

/** Has the service write about the world. Nobody pays again before the last text is known to be missing. */
export async function writeText(plan: WorldPlan, isWanted: StillWanted, show: (text: string) => void) {
  const lost = await fetchLost(plan)
  if (lost) {
    show('上一份文案已经写好，没有再次付费')
    return lost
  }
  const request = {
    worldview_id: worldIdOf(plan) ?? 0,
    worldview_name: plan.worldName,
    config: JSON.stringify(plan.config),
  }
  const { unanswered } = plan
  const before = unanswered.text
  // The phone may close the app before the answer comes.
  unanswered.text = true
  const written = api.generateWorldText(request, isWanted).catch((failure) => failure)
  underWay.set(request.worldview_id, written)
  const reply = await written
  underWay.delete(request.worldview_id)
  if (isUnanswered(reply)) {
    const found = await fetchLost(plan).catch(() => undefined)
    if (found) return found
    throw new Error(`${readableReason(reply) || '网络中断'}。若文案已写好，再次生成时会先为您取回`)
  }
  if (!accepted(reply)) unanswered.text = before
  if (reply instanceof Error) throw reply
  return reply
}
