import { api } from '@/api'
import { accepted, recordIn } from '@/api/replies'
import { worldIdOf, type WorldPlan } from '../plan'

/** What the service holds of the world, also where its answer was lost. Throws while it cannot be asked. */
export async function storedWorld(plan: WorldPlan) {
  const reply = await api.getWorldviewDetail({ id: worldIdOf(plan) }).catch((failure) => {
    if (failure?.msg) return failure
    throw failure
  })
  return accepted(reply) ? recordIn(reply.data) : {}
}
