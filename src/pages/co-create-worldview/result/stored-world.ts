import { api } from '@/api'
import { isForbiddenOrGone, outcomeOf } from '@/api/outcomes'
import { isSuccess, replyData } from '@/api/replies'
import { worldIdOf, type WorldPlan } from '../plan'

/**
 * Loads the world from the service, to find a text or map whose reply was lost. The record is empty if the world is
 * gone. Throws if the world cannot be loaded: the text or map may exist, and the user must not pay for it twice.
 */
export async function loadStoredWorld(plan: WorldPlan) {
  const reply = await outcomeOf(api.getWorldviewDetail({ id: worldIdOf(plan) }))
  if (isSuccess(reply) || isForbiddenOrGone(reply)) return replyData(reply)
  throw new Error('暂时无法查询上次的生成结果，请稍后再试')
}
