import { listOrEmpty } from '@/api/replies'

export interface Rewards {
  dailyCredits: number
  /** Days of VIP membership for checking in (签到) on 7 days in a row. */
  weekVipDays: number
  /** Days of VIP membership for checking in on 30 days in a row. */
  monthVipDays: number
}

export const defaultRewards: Rewards = { dailyCredits: 100, weekVipDays: 3, monthVipDays: 15 }

const keys = {
  dailyCredits: 'daily_words',
  weekVipDays: 'continuous_7_days_vip',
  monthVipDays: 'continuous_30_days_vip',
}

/** Reads the rewards from the settings of the service. A missing or unreadable setting is replaced by its default. */
export function readRewards(data: unknown): Rewards {
  const settings = listOrEmpty<{ config_key: string; config_value: unknown }>(data)
  const valueOf = (name: keyof Rewards) => {
    const setting = settings.findLast(({ config_key }) => config_key === keys[name])
    return parseInt(String(setting?.config_value)) || defaultRewards[name]
  }
  return {
    dailyCredits: valueOf('dailyCredits'),
    weekVipDays: valueOf('weekVipDays'),
    monthVipDays: valueOf('monthVipDays'),
  }
}
