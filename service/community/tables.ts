import { seedCalls } from './seed/calls.ts'
import { seedFeatures, seedHomePins } from './seed/features.ts'
import { seedPosts } from './seed/posts.ts'

export const communityTables = () => ({
  posts: seedPosts(),
  calls: seedCalls(),
  features: seedFeatures(),
  homePins: seedHomePins(),
  /** Ids of posts. */
  circlePins: [10],
})
