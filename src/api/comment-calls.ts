import { get, post, values } from './call-builders'
import type { Comment } from './records/comment'
import type { Id, PageLimitQuery, ListPage, ToggleReply } from './records/reply'

/** What can be talked about, each by its own name. */
type Subject = Partial<Record<'worldview_id' | 'story_id' | 'moment_id' | 'character_id', Id>>

interface NewComment extends Subject {
  content: string
  /** What it answers; 0 for nothing. */
  parent_id: Id
}

/** The same six calls for everything that readers talk about. */
export const comments = {
  list: (file: string, action: string) =>
    get<ListPage<Comment>>(file, action)(values<Subject & PageLimitQuery>()),
  replies: (file: string, action: string) =>
    get<ListPage<Comment>>(file, action)(values<{ comment_id: Id } & PageLimitQuery>()),
  /** A comment with the status 0 waits for a review. */
  add: (file: string, action: string) => post<{ status?: number }>(file, action)(values<NewComment>()),
  like: (file: string, action: string) =>
    post<ToggleReply>(file, action)(values<{ comment_id: Id; is_like: number }>()),
  remove: (file: string, action: string) => post(file, action)(values<Subject & { comment_id: Id }>()),
  report: (file: string, action: string) => post(file, action)(values<{ comment_id: Id; reason: string }>()),
}
