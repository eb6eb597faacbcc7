import type { CreatorOverview } from '@/api/records/creator-center'
import { recordOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { creatorCenterGet } from '../requests'

/** What the service leaves out. */
const usual: CreatorOverview = {
  username: '',
  avatar: '',
  level: 1,
  level_name: '初入Quillmere',
  exp: 0,
  exp_progress: 0,
  exp_progress_need: 100,
  exp_is_max: 0,
  next_level: 0,
  next_level_name: '',
  points: 0,
  is_signed: false,
  realname_status: 0,
  bank_card_last4: '',
  creator_income: 0,
  creator_income_frozen: 0,
  creator_income_total: 0,
  withdraw_pending: 0,
  min_withdraw: 100,
}

const withoutNull = (told: Record<string, any>) =>
  Object.fromEntries(
    Object.entries(told).map(([field, value]) => [field, value ?? usual[field as keyof CreatorOverview]]),
  )

export const useOverview = () =>
  useRemoteValue<CreatorOverview>(
    () => creatorCenterGet('get_overview'),
    (data, before = usual) => ({ ...before, ...withoutNull(recordOrEmpty(data.overview ?? data)) }),
  )
