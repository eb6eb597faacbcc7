import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import { nameOf } from './comment-author'
import type { CommentDraft } from './useCommentDraft'
import type { CommentSubject } from './useComments'

/**
 * The API calls for comments on worlds, stories, moments (posts by characters) and characters. `idField` is the field
 * of a request that says which world, story, moment or character is meant.
 */
const apiByType = {
  worldview: {
    idField: 'worldview_id',
    list: api.getWorldviewComments,
    replies: api.getWorldviewCommentReplies,
    add: api.addWorldviewComment,
    like: api.likeWorldviewComment,
    remove: api.deleteMyWorldviewComment,
    report: api.reportWorldviewComment,
  },
  story: {
    idField: 'story_id',
    list: api.getStoryComments,
    replies: api.getStoryCommentReplies,
    add: api.addStoryComment,
    like: api.likeStoryComment,
    remove: api.deleteMyStoryComment,
    report: api.reportStoryComment,
  },
  moment: {
    idField: 'moment_id',
    list: api.getMomentComments,
    replies: api.getMomentCommentReplies,
    add: api.addMomentComment,
    like: api.likeMomentComment,
    remove: api.deleteMyMomentComment,
    report: api.reportMomentComment,
  },
  character: {
    idField: 'character_id',
    list: api.getCharacterComments,
    replies: api.getCharacterCommentReplies,
    add: api.addCharacterComment,
    like: api.likeCharacterComment,
    remove: api.deleteMyCharacterComment,
    report: api.reportCharacterComment,
  },
}
export type CommentTargetType = keyof typeof apiByType

/**
 * Returns the API calls for the comments on a world, story, moment or character, in the form that `useComments`
 * needs. The caller adds `addToCount`, which updates the number of comments on the page.
 */
export function commentCallsFor(type: string, id: Id): Omit<CommentSubject, 'addToCount'> {
  const { idField, ...calls } = apiByType[type as CommentTargetType] ?? apiByType.worldview
  const target = { [idField]: id }
  return {
    id: `${idField}:${id}`,
    getComments: (page) => calls.list({ ...target, page, limit: 20 }),
    getReplies: (comment_id, page, limit) => calls.replies({ comment_id, page, limit }),
    add: ({ text, answered }) => calls.add({ ...target, content: text, parent_id: answered?.id ?? 0 }),
    like: (comment_id, isLiked) => calls.like({ comment_id, is_like: Number(isLiked) }),
    remove: (comment_id) => calls.remove({ comment_id, ...target }),
    report: (comment_id, reason) => calls.report({ comment_id, reason }),
  }
}

/**
 * Begins a reply with the name of the answered user, as in @小明：好的. Otherwise the page would not show whom the reply
 * answers.
 */
export const withAddressee = ({ text, answered }: CommentDraft) =>
  answered ? `@${nameOf(answered)}：${text}` : text
