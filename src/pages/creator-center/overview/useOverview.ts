import type { CreatorOverview } from '@/api/records/creator-center'
import { recordOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { creatorCenterGet } from '../requests'

/** Used for fields that are missing or null in the service's reply. */
const defaults: CreatorOverview = {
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

const replaceNulls = (overview: Record<string, any>) =>
  Object.fromEntries(
    Object.entries(overview).map(([field, value]) => [
      field,
      value ?? defaults[field as keyof CreatorOverview],
    ]),
  )

export const useOverview = () =>
  useRemoteValue<CreatorOverview>(
    () => creatorCenterGet('get_overview'),
    (data, before = defaults) => ({ ...before, ...replaceNulls(recordOrEmpty(data.overview ?? data)) }),
  )
