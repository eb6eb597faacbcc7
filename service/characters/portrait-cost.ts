import type { OpenCall } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'

/**
 * Returns the price of a portrait in credits: a basic price, and the price of each chosen style that the user does
 * not own yet. The user's first portrait has no basic price.
 */
export function portraitCost({ store, user, body }: OpenCall) {
  const styles = (body.styles ?? []) as { id: number; is_warehouse?: boolean }[]
  const component_cost = styles
    .filter(({ is_warehouse }) => !is_warehouse)
    .reduce((sum, { id }) => sum + (store.styles[id]?.word_cost ?? 0), 0)
  const is_first_free = !rowsOf(store.imageTasks).some(
    (task) => task.type === 'portrait' && task.user_id === user?.id && task.state !== 'failed',
  )
  const base_cost = 10_000
  const actual_cost = component_cost + (is_first_free ? 0 : base_cost)
  return { base_cost, component_cost, item_discount: 0, is_first_free, actual_cost }
}
