import type { MomentRow } from '../characters/rows.ts'
import type { Table } from '../core/rows.ts'
import { seedComments } from './seed/comments.ts'

export const commentTables = ({ moments }: { moments: Table<MomentRow> }) => ({
  comments: seedComments(moments),
  /** Comments that users like. The keys have the form `user:comment`. */
  likedComments: {} as Record<string, boolean>,
})
