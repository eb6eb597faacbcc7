import { computed, reactive } from 'vue'
import type { CreatorAchievement } from '@/api/records/creator-center'
import { isSameId } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { listFinder } from '@/shell/plain-endpoint'
import { creatorCenterGet } from '../requests'
import { useClaim } from './useClaim'

export const isClaimable = ({ status }: CreatorAchievement) => Number(status) === 1
export const isClaimed = ({ status }: CreatorAchievement) => Number(status) === 2

/** Loads the creator's achievements and claims their rewards. `onClaimed` is called after each claimed reward. */
export function useAchievements(onClaimed: () => void) {
  const remoteRows = useRemoteValue<CreatorAchievement[]>(
    () => creatorCenterGet('get_achievement_list'),
    listFinder('achievements'),
  )
  const { value: rows, loading, failed, load } = remoteRows
  const { claiming, claim: claimReward } = useClaim()

  const counts = computed(() => {
    const all = rows.value ?? []
    const [claimable, claimed] = [isClaimable, isClaimed].map((is) => all.filter(is).length)
    return { total: all.length, claimable, claimed, achieved: claimable + claimed }
  })

  async function claim({ id }: CreatorAchievement) {
    const isDone = await claimReward('claim_achievement_reward', { achievement_id: id }, async () => {
      if (!(await load())) return undefined
      return rows.value!.some((row) => isSameId(row.id, id) && isClaimed(row))
    })
    if (!isDone) return
    remoteRows.setValue(rows.value!.map((row) => (isSameId(row.id, id) ? { ...row, status: 2 } : row)))
    onClaimed()
  }

  return reactive({ rows, loading, failed, load, counts, claiming, claim })
}
