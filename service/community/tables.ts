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
    /** Manuscripts that users have already seen. The keys have the form `user:manuscript`. */
    seenManuscripts: {} as Record<string, boolean>,
    /** Users who are banned from publishing or commenting, by user id. */
    restrictions: seedRestrictions(),
    /** Gifts by key, in the order in which the app shows them. */
    gifts: seedGifts(),
    /**
     * Sent gifts by `request_key`, so that a repeated request is not charged again. The values have the form
     * `user:post:gift`.
     */
    sentGifts: {} as Record<string, string>,
    /** The platform's share of the bounty that a user offers for the best answer, in hundredths of a percent. */
    helpFee: 1000,
    calls: seedCalls(),
    features: seedFeatures(),
    homePins: seedHomePins(),
    /** Ids of the posts that are pinned above the topics and requests for help. */
    circlePins: [10],
  }
}
