export interface TeamLevel {
  /** Percent of what friends pay. */
  commission_rate?: number | string
}

/** What an invitation has brought so far. */
export interface TeamInfo {
  invite_code?: string
  /** Yuan. */
  balance?: number | string
  total_invite_users?: number
  vip_invite_users?: number
  level?: TeamLevel | null
}

/** What a friend's registration brings. */
export interface InviteRewardConfig {
  /** "vip_days", "word_count" or "both"; left out, it is words. */
  reward_type?: string
  vip_days?: number | string
  word_count?: number | string
}

/** What the service gives to new users at the moment. */
export interface NewUserReward {
  enabled: number
  reward_type: 'combined_package' | 'vip_days' | 'both' | 'word_count'
  vip_days?: number
  word_count?: number
  package_info?: { name: string; vip_days?: number; word_count?: number }
}
