import { tableOf } from '../core/rows.ts'
import { seedGifts } from './gifts.ts'
import { seedCalls } from './seed/calls.ts'
import { seedFeatures, seedHomePins } from './seed/features.ts'
import { seedManuscripts } from './seed/manuscripts.ts'
import { seedMarks } from './seed/marks.ts'
import { seedPosts } from './seed/posts.ts'
import { seedReplies } from './seed/replies.ts'

export function communityTables() {
  const posts = [...seedPosts(), ...seedManuscripts()]
  return {
    posts: tableOf(posts),
    postReplies: seedReplies(posts),
    postMarks: seedMarks(posts),
    /** By their keys, in the order of the shelf. */
    gifts: seedGifts(),
    calls: seedCalls(),
    features: seedFeatures(),
    homePins: seedHomePins(),
    /** Ids of posts. */
    circlePins: [10],
  }
}
