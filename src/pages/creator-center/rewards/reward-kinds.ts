import type { CreatorReward } from '@/api/records/creator-center'

/** Their pill says all about them; any other reward goes by its name. */
export const isKnownReward = ({ type }: CreatorReward) =>
  ['style', 'gugu', 'points', 'exp', 'words'].includes(type)
