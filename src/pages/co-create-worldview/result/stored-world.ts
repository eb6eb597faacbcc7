import { api } from '@/api'
import { isForbiddenOrGone, outcomeOf } from '@/api/outcomes'
import { isSuccess, replyData } from '@/api/replies'
import { worldIdOf, type WorldPlan } from '../plan'

/**
 * Loads the world from the service. Used if the reply to a request for the world's text or map was lost: the service
 * stores both with the world, so the result may be found there.
 *
 * Returns an empty record if the world was deleted. Throws if the world cannot be loaded: the text or map may exist,
 * so the caller must not let the user pay for another one.
 */
export async function loadStoredWorld(plan: WorldPlan) {
  const reply = await outcomeOf(api.getWorldviewDetail({ id: worldIdOf(plan) }))
  if (isSuccess(reply) || isForbiddenOrGone(reply)) return replyData(reply)
  throw new Error('暂时无法查询上次的生成结果，请稍后再试')
}
