import { computed, reactive, type Ref } from 'vue'
import type { CreatorLevel, CreatorOverview, CreatorReward } from '@/api/records/creator-center'
import { listOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { showAlert } from '@/shell/dialogs'
import { listFinder } from '@/shell/plain-endpoint'
import { creatorCenterGet } from '../requests'
import { useClaim } from './useClaim'

export const rewardKey = (level: number, key: unknown) => `${level}_${key}`

/**
 * Loads all levels and claims their rewards. `overview` contains the creator's level, which decides which rewards can
 * be claimed.
 */
export function useLevels(overview: Ref<CreatorOverview | undefined>, onClaimed: () => void) {
  const remoteRows = useRemoteValue<CreatorLevel[]>(
    () => creatorCenterGet('get_level_config_list'),
    listFinder('levels'),
  )
  const { value: rows, loading, failed, load } = remoteRows
  const { claiming, claim: claimReward } = useClaim()

  const claimedMap = computed(
    () =>
      new Set(
        rows.value?.flatMap(({ level, claimed_keys }) =>
          listOrEmpty(claimed_keys).map((key) => rewardKey(level, key)),
        ),
      ),
  )

  const isReached = ({ level }: CreatorLevel) => Number(level) <= Number(overview.value?.level)
  const hasUnclaimedReward = ({ level, rewards }: CreatorLevel) =>
    listOrEmpty<CreatorReward>(rewards).some(({ key }) => !claimedMap.value.has(rewardKey(level, key)))
  const isClaimable = (row: CreatorLevel) => isReached(row) && hasUnclaimedReward(row)

  const counts = computed(() => {
    const all = rows.value ?? []
    return {
      total: all.length,
      achieved: all.filter(isReached).length,
      claimable: all.filter(isClaimable).length,
    }
  })
  const nextLevel = computed(() =>
    rows.value
      ?.filter((row) => !isReached(row))
      .reduce<CreatorLevel | undefined>(
        (lowest, row) => (lowest && Number(lowest.min_exp) <= Number(row.min_exp) ? lowest : row),
        undefined,
      ),
  )

  async function claim({ level }: CreatorLevel, { key }: CreatorReward) {
    if (!key) return void showAlert('该奖励配置异常')
    const isDone = await claimReward('claim_level_reward', { level, reward_key: key }, async () =>
      (await load()) ? claimedMap.value.has(rewardKey(level, key)) : undefined,
    )
    if (!isDone) return
    const withClaimedKey = (row: CreatorLevel) => ({
      ...row,
      claimed_keys: [...listOrEmpty(row.claimed_keys), key],
    })
    remoteRows.setValue(rows.value!.map((row) => (row.level === level ? withClaimedKey(row) : row)))
    onClaimed()
  }

  return reactive({
    rows,
    loading,
    failed,
    load,
    counts,
    nextLevel,
    claimedMap,
    isReached,
    isClaimable,
    claiming,
    claim,
  })
}
