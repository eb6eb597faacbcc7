import { reactive, ref } from 'vue'
import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { GuguAward, GuguPoints } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { replyData, listOrEmpty, numberOrZero, recordOrEmpty } from '@/api/replies'
import { emptyPoints } from '@/components/character/gugu'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { hasLoginToken } from '@/shell/login-gates'

const dailyCountNames = [
  'today_total',
  'today_chat',
  'today_comic',
  'today_portrait',
  'today_comment',
  'today_share',
] as const

function readPoints(loadedPoints: Partial<GuguPoints>): GuguPoints {
  const defaults = emptyPoints()
  return {
    ...defaults,
    ...Object.fromEntries(dailyCountNames.map((name) => [name, numberOrZero(loadedPoints[name])])),
    total: numberOrZero(loadedPoints.total),
    daily_total_cap: numberOrZero(loadedPoints.daily_total_cap) || defaults.daily_total_cap,
    first: { ...defaults.first, ...recordOrEmpty(loadedPoints.first) },
    tasks: listOrEmpty(loadedPoints.tasks),
  }
}

/**
 * The points (咕咕值) that the user has collected with a character, for example by chatting with it. Many replies of the
 * service contain new values: pass them to `merge` or `addAward`, so that `values` is always up to date.
 */
export function usePoints(character_id: Id) {
  const values = ref(emptyPoints())
  const ifNewest = useNewestRequest()

  const merge = (changes: Partial<GuguPoints> | null | undefined) =>
    void (values.value = readPoints({ ...values.value, ...changes }))

  async function refreshGuguPoints() {
    if (!hasLoginToken()) return
    const reply = await ifNewest(api.getCharacterGugu({ character_id })).catch(() => undefined)
    const loadedPoints = replyData(reply)
    if (hasRequestedData(reply) && (loadedPoints.total ?? null) !== null)
      values.value = readPoints(loadedPoints)
  }

  /** Adds the points for an action. Returns false if the action has earned none. */
  function addAward({ awarded, delta, total }: GuguAward) {
    if (!awarded) return false
    const points = values.value
    points.total = total === undefined ? points.total + numberOrZero(delta) : numberOrZero(total)
    points.today_total += numberOrZero(delta)
    return true
  }

  return reactive({ values, merge, refreshGuguPoints, addAward })
}
