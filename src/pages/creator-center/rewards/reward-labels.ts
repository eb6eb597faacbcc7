import type { CreatorReward } from '@/api/records/creator-center'

/**
 * Whether the app has a label for rewards of this type, such as 积分×20 for points. Other rewards are shown with the
 * name that the service sends.
 */
export const hasStandardLabel = ({ type }: CreatorReward) =>
  ['style', 'gugu', 'points', 'exp', 'words'].includes(type)
