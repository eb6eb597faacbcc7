import { tableOf, type Table } from '../core/rows.ts'
import type { ReportRow } from './rows.ts'
import { seedCalls } from './seed/calls.ts'
import { seedFeatures, seedHomePins } from './seed/features.ts'
import { seedGifts } from './seed/gifts.ts'
import { seedManuscripts } from './seed/manuscripts.ts'
import { seedMarks } from './seed/marks.ts'
import { seedPosts } from './seed/posts.ts'
import { seedReplies } from './seed/replies.ts'
import { seedRestrictions } from './seed/restrictions.ts'

export function communityTables() {
  const posts = [...seedPosts(), ...seedManuscripts()]
  return {
    posts: tableOf(posts),
    postReplies: seedReplies(posts),
    postMarks: seedMarks(posts),
    postReports: {} as Table<ReportRow>,
    /** By `user:manuscript`. */
    seenManuscripts: {} as Record<string, boolean>,
    /** By user: what they may not do for a while. */
    restrictions: seedRestrictions(),
    /** By their keys, in the order of the shelf. */
    gifts: seedGifts(),
    /** By request key: who sent what to which manuscript. */
    sentGifts: {} as Record<string, string>,
    /** What the platform keeps of a bounty, in hundredths of a percent. */
    helpFee: 1000,
    calls: seedCalls(),
    features: seedFeatures(),
    homePins: seedHomePins(),
    /** Ids of posts. */
    circlePins: [10],
  }
}
