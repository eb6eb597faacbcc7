import type { PageQuery } from '@/platform/address'
import type { WritingPost } from '../../records'
import { activityCard, manuscriptCard, questionCard, type RecordCard } from './record-card'

interface RecordList {
  title: string
  /**
   * The request parameters for the list. `kind` is `manuscript` for manuscripts only, or `all`. `mine` says what the
   * user has done, such as `vote`. If `mine` is `qa` (questions and answers), `scope` selects discussions (`circle`)
   * or requests for help (`help`).
   */
  listParams: { kind: string; mine: string; scope?: string }
  toCard: (row: WritingPost) => RecordCard
  emptyText: string
}

const activityList = (mine: string, title: string): RecordList => ({
  title,
  listParams: { kind: 'all', mine },
  toCard: activityCard,
  emptyText: '这里还没有内容',
})
const manuscriptList = (mine: string, emptyText: string): RecordList => ({
  title: '全民编辑',
  listParams: { kind: 'manuscript', mine },
  toCard: manuscriptCard,
  emptyText,
})
const questionList = (scope: string): RecordList => ({
  title: '我的问答',
  listParams: { kind: 'all', mine: 'qa', scope },
  toCard: questionCard,
  emptyText: '这里还没有你的问答',
})

export const recordLists: Record<string, RecordList> = {
  posts: manuscriptList('posts', '还没有投稿'),
  vote: manuscriptList('vote', '还没有投票记录'),
  circle: questionList('circle'),
  help: questionList('help'),
  comments: activityList('comments', '我的创作评论'),
  answers: activityList('answers', '我的回答'),
  favorite: activityList('favorite', '我的创作收藏'),
  like: activityList('like', '我的创作点赞'),
}

/** Returns the key in `recordLists` of the list that a link asks for. */
export function listNameOf({ mine = '', scope }: PageQuery): string {
  if (mine !== 'qa') return mine
  return scope === 'help' ? scope : 'circle'
}

const tabGroups: Record<string, string>[] = [
  { posts: '我的投稿', vote: '支持与反对' },
  { circle: '创作圈', help: '求助广场' },
  { comments: '评论', answers: '回答' },
]
/** Returns the lists that are shown as tabs beside `list`, with their labels. Undefined if it has no tabs. */
export const tabGroupOf = (list: string) => tabGroups.find((tabs) => list in tabs)
