import { reactive, ref } from 'vue'
import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { GuguAward, GuguPoints } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { replyData, listOrEmpty, numberOrZero, recordOrEmpty } from '@/api/replies'
import { noPoints } from '@/components/character/gugu'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { hasLoginToken } from '@/shell/login-gates'

const counts = [
  'today_total',
  'today_chat',
  'today_comic',
  'today_portrait',
  'today_comment',
  'today_share',
] as const

function readPoints(found: Partial<GuguPoints>): GuguPoints {
  const none = noPoints()
  return {
    ...none,
    ...Object.fromEntries(counts.map((name) => [name, numberOrZero(found[name])])),
    total: numberOrZero(found.total),
    daily_total_cap: numberOrZero(found.daily_total_cap) || none.daily_total_cap,
    first: { ...none.first, ...recordOrEmpty(found.first) },
    tasks: listOrEmpty(found.tasks),
  }
}

/** What the reader has collected with a character. Whatever else tells of it hands it in; only this is read. */
export function usePoints(character_id: Id) {
  const record = ref(noPoints())
  const newest = useNewestRequest()

  const take = (told: Partial<GuguPoints> | null | undefined) =>
    void (record.value = readPoints({ ...record.value, ...told }))

  async function refresh() {
    if (!hasLoginToken()) return
    const reply = await newest(api.getCharacterGugu({ character_id })).catch(() => undefined)
    const found = replyData(reply)
    if (hasRequestedData(reply) && (found.total ?? null) !== null) record.value = readPoints(found)
  }

  /** Whether there was one. */
  function add({ awarded, delta, total }: GuguAward) {
    if (!awarded) return false
    const before = record.value
    before.total = total === undefined ? before.total + numberOrZero(delta) : numberOrZero(total)
    before.today_total += numberOrZero(delta)
    return true
  }

  return reactive({ record, take, refresh, add })
}
