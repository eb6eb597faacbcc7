import type { PageQuery } from '@/platform/address'
import type { WritingPost } from '../../records'
import { activityCard, manuscriptCard, questionCard, type RecordCard } from './record-card'

interface RecordList {
  /** What the service is asked for. */
  params: { kind: string; mine: string; scope?: string }
  card: (row: WritingPost) => RecordCard
  whenEmpty: string
}

const activity = (mine: string): RecordList => ({
  params: { kind: 'all', mine },
  card: activityCard,
  whenEmpty: '这里还没有内容',
})
const manuscripts = (mine: string, whenEmpty: string): RecordList => ({
  params: { kind: 'manuscript', mine },
  card: manuscriptCard,
  whenEmpty,
})
const questions = (scope: string): RecordList => ({
  params: { kind: 'all', mine: 'qa', scope },
  card: questionCard,
  whenEmpty: '这里还没有你的问答',
})

export const recordLists: Record<string, RecordList> = {
  posts: manuscripts('posts', '还没有投稿'),
  vote: manuscripts('vote', '还没有投票记录'),
  circle: questions('circle'),
  help: questions('help'),
  comments: activity('comments'),
  answers: activity('answers'),
  favorite: activity('favorite'),
  like: activity('like'),
}

interface RecordPage {
  title: string
  /** The list that was asked for. */
  first: string
  /** Those that stand beside it. */
  tabs?: Record<string, string>
}

export function recordPage({ mine = '', scope }: PageQuery): RecordPage {
  if (mine === 'posts' || mine === 'vote')
    return { title: '全民编辑', first: mine, tabs: { posts: '我的投稿', vote: '支持与反对' } }
  if (mine === 'qa')
    return {
      title: '我的问答',
      first: scope === 'help' ? scope : 'circle',
      tabs: { circle: '创作圈', help: '求助广场' },
    }
  if (mine === 'comments' || mine === 'answers')
    return {
      title: mine === 'comments' ? '我的创作评论' : '我的回答',
      first: mine,
      tabs: { comments: '评论', answers: '回答' },
    }
  return { title: mine === 'like' ? '我的创作点赞' : '我的创作收藏', first: mine }
}
