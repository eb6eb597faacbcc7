import { get, post, fieldsOf } from './call-builders'
import type { Comment } from './records/comment'
import type { Id, PageLimitQuery, ListPage, ToggleReply } from './records/reply'

/** The world, story, moment (a character's post) or character that a comment is about. Only one of the ids is set. */
type Subject = Partial<Record<'worldview_id' | 'story_id' | 'moment_id' | 'character_id', Id>>

interface NewComment extends Subject {
  content: string
  /** The comment that this one replies to; 0 if it is not a reply. */
  parent_id: Id
}

/**
 * Builds the calls for comments. Comments on worlds, stories, characters and moments work the same way, but the
 * service has a separate endpoint (`file` and `action`) for each of them.
 */
export const commentCalls = {
  list: (file: string, action: string) =>
    get<ListPage<Comment>>(file, action)(fieldsOf<Subject & PageLimitQuery>()),
  replies: (file: string, action: string) =>
    get<ListPage<Comment>>(file, action)(fieldsOf<{ comment_id: Id } & PageLimitQuery>()),
  /** The reply has the status 0 if the comment still has to be reviewed. */
  add: (file: string, action: string) => post<{ status?: number }>(file, action)(fieldsOf<NewComment>()),
  like: (file: string, action: string) =>
    post<ToggleReply>(file, action)(fieldsOf<{ comment_id: Id; is_like: number }>()),
  remove: (file: string, action: string) => post(file, action)(fieldsOf<Subject & { comment_id: Id }>()),
  report: (file: string, action: string) =>
    post(file, action)(fieldsOf<{ comment_id: Id; reason: string }>()),
}
