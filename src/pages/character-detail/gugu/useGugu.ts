import { reactive, ref } from 'vue'
import type { Id } from '@/api/records/reply'
import { replyData, recordOrEmpty } from '@/api/replies'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import { useAdventures } from './adventures/useAdventures'
import { usePoints } from './points/usePoints'

export type Gugu = ReturnType<typeof useGugu>

/** The points (咕咕值) that the user has collected with a character, and the adventures that these points unlock. */
export function useGugu(characterId: Id) {
  const points = usePoints(characterId)
  const adventures = useAdventures(characterId, points)
  const sheet = ref<'' | 'sources' | 'log'>('')
  function openSheet(next: typeof sheet.value) {
    if (next === 'log' && !hasLoginToken()) void confirmLogin('查看咕咕值', { returnsToPage: true })
    else sheet.value = next
  }

  /** Call this after an action that may have earned points or unlocked an adventure. */
  const refresh = () => void Promise.all([points.refreshGuguPoints(), adventures.refresh()])

  /** Adds the 咕咕值 that the user has earned, for example by a like. `reply` is what the service has sent. */
  function applyGuguAward(reply: unknown) {
    const record = recordOrEmpty(reply)
    const payload = replyData(record)
    if (points.addAward(recordOrEmpty(payload.gugu ?? payload))) refresh()
  }

  return reactive({
    characterId,
    points,
    adventures,
    sheet,
    openSheet,
    refresh,
    addAwardFrom: applyGuguAward,
  })
}
