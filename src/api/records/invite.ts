export interface TeamLevel {
  /** How much the user earns when an invited friend pays, in percent of the payment. */
  commission_rate?: number | string
}

/** The friends whom the user has invited, and the money that the user has earned with them. */
export interface TeamInfo {
  invite_code?: string
  /** The user's balance in yuan. */
  balance?: number | string
  total_invite_users?: number
  vip_invite_users?: number
  level?: TeamLevel | null
}

/** The reward that a user gets when an invited friend registers. */
export interface InviteRewardConfig {
  /** "vip_days", "word_count" or "both". If it is missing, the reward consists of credits. */
  reward_type?: string
  vip_days?: number | string
  /** The credits of the reward. */
  word_count?: number | string
}

/** The reward that new users get when they register. The service can change it at any time. */
export interface NewUserReward {
  enabled: number
  reward_type: 'combined_package' | 'vip_days' | 'both' | 'word_count'
  vip_days?: number
  /** The credits of the reward. */
  word_count?: number
  package_info?: { name: string; vip_days?: number; word_count?: number }
}
