import { api } from '@/api'
import { isForbiddenOrGone, outcomeOf } from '@/api/outcomes'
import { isSuccess, replyData } from '@/api/replies'
import { worldIdOf, type WorldPlan } from '../plan'

/** What the service holds of the world, also where its answer was lost. Throws while it does not say. */
export async function loadStoredWorld(plan: WorldPlan) {
  const reply = await outcomeOf(api.getWorldviewDetail({ id: worldIdOf(plan) }))
  if (isSuccess(reply) || isForbiddenOrGone(reply)) return replyData(reply)
  throw new Error('暂时无法查询上次的生成结果，请稍后再试')
}
