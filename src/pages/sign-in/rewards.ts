import { listOrEmpty } from '@/api/replies'

export interface Rewards {
  /** Of every day. */
  words: number
  /** VIP days for seven days in a row, and for thirty. */
  vipOfWeek: number
  vipOfMonth: number
}

export const usualRewards: Rewards = { words: 100, vipOfWeek: 3, vipOfMonth: 15 }

const keys = {
  words: 'daily_words',
  vipOfWeek: 'continuous_7_days_vip',
  vipOfMonth: 'continuous_30_days_vip',
}

/** What the service has set; the usual in place of nothing, and of what is no number. */
export function rewardsIn(data: unknown): Rewards {
  const settings = listOrEmpty<{ config_key: string; config_value: unknown }>(data)
  const valueOf = (name: keyof Rewards) => {
    const set = settings.findLast(({ config_key }) => config_key === keys[name])
    return parseInt(String(set?.config_value)) || usualRewards[name]
  }
  return { words: valueOf('words'), vipOfWeek: valueOf('vipOfWeek'), vipOfMonth: valueOf('vipOfMonth') }
}
