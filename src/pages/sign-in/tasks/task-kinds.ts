import type { SignInTask } from '@/api/records/daily-tasks'

interface TaskKind {
  name: string
  text: string
  icon: string
  buttonText: string
  /** The page where the user does the task. Missing if the task is done in a dialog of this page. */
  tabPath?: string
}

const home = '/pages/index/index'

const kinds: Record<string, TaskKind> = {
  consume_words: {
    name: '消耗字数',
    text: '每日消耗5000字',
    icon: 'fa-file-lines',
    buttonText: '去使用',
    tabPath: '/pages/novels/novels',
  },
  share_article: {
    name: '分享文章',
    text: '每日转发1篇文章并有10人以上阅读',
    icon: 'fa-share-nodes',
    buttonText: '去分享',
  },
  comment_article: {
    name: '评论互动',
    text: '每日评论/回复5条评论',
    icon: 'fa-comment-dots',
    buttonText: '去互动',
    tabPath: home,
  },
  like_article: {
    name: '文章点赞',
    text: '每日点赞5篇文章',
    icon: 'fa-thumbs-up',
    buttonText: '去点赞',
    tabPath: home,
  },
  like_comment: {
    name: '评论点赞',
    text: '每日点赞5个评论或回复',
    icon: 'fa-thumbs-up',
    buttonText: '去点赞',
    tabPath: home,
  },
}
const otherKind: TaskKind = {
  name: '每日任务',
  text: '',
  icon: 'fa-clock',
  buttonText: '去完成',
  tabPath: home,
}

export const kindOf = ({ task_key }: SignInTask) =>
  Object.hasOwn(kinds, task_key) ? kinds[task_key] : otherKind

export function progressOf({ task_key, current_count, target_count }: SignInTask) {
  const unit = task_key === 'consume_words' ? '字' : ''
  const fraction = Number(current_count) / Number(target_count) || 0
  return { text: `${current_count}/${target_count}${unit}`, percent: Math.min(fraction, 1) * 100 }
}
