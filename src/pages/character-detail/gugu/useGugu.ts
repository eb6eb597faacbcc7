import { reactive, ref } from 'vue'
import type { Id } from '@/api/records/reply'
import { replyData, recordOrEmpty } from '@/api/replies'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import { usePlays } from './plays/usePlays'
import { usePoints } from './points/usePoints'

export type Gugu = ReturnType<typeof useGugu>

/** What the reader has collected with a character, and the adventures that this opens. */
export function useGugu(characterId: Id) {
  const points = usePoints(characterId)
  const plays = usePlays(characterId, points)
  const sheet = ref<'' | 'ways' | 'log'>('')
  function openSheet(next: typeof sheet.value) {
    if (next === 'log' && !hasLoginToken()) void confirmLogin('查看咕咕值', { returns: true })
    else sheet.value = next
  }

  /** Something has been done that may bring points, or open an adventure. */
  const refresh = () => void Promise.all([points.refresh(), plays.refresh()])

  /** Of a reply to what may have brought some. */
  function award(reply: unknown) {
    const told = recordOrEmpty(reply)
    const payload = replyData(told)
    if (points.add(recordOrEmpty(payload.gugu ?? payload))) refresh()
  }

  return reactive({ characterId, points, plays, sheet, openSheet, refresh, award })
}
