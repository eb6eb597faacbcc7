import type { CreatorReward } from '@/api/records/creator-center'

/** Whether rewards of this type have a label of their own, such as 积分×20. All others are shown by their name. */
export const hasStandardLabel = ({ type }: CreatorReward) =>
  ['style', 'gugu', 'points', 'exp', 'words'].includes(type)
