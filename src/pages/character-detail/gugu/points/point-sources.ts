import type { GuguPoints } from '@/api/records/gugu'

interface PointSource {
  title: string
  description: string
  /**
   * The field of `GuguPoints` that says how many points the user has earned in this way today. 首次成就 (points for the
   * first like, the first comment …) has no such field, since it is not counted by day.
   */
  field?: 'today_chat' | 'today_comic' | 'today_portrait' | 'today_comment' | 'today_share'
  /** How many points this source can earn in a day. Missing if there is no limit. */
  dailyLimit?: number
}

/** The actions that earn 咕咕值 (points that the user collects with a character), as listed in the sheet 提升咕咕值. */
export const GUGU_WAYS: PointSource[] = [
  { title: '角色对话', description: '每满10轮有效对话 +1', field: 'today_chat', dailyLimit: 10 },
  { title: '漫画发布', description: '每发布1章包含该角色的漫画 +1', field: 'today_comic' },
  { title: '立绘制作', description: '每制作1张新立绘 +1', field: 'today_portrait', dailyLimit: 5 },
  { title: '评论角色', description: '每日前3条有效评论每条 +1', field: 'today_comment', dailyLimit: 3 },
  { title: '分享角色', description: '每日成功分享 +1', field: 'today_share', dailyLimit: 1 },
  { title: '首次成就', description: '点赞+2 / 收藏+5 / 评论+2 / 分享+2' },
]

export const firstTimeLabels: Record<keyof GuguPoints['first'], string> = {
  like: '赞',
  favorite: '藏',
  comment: '评',
  share: '享',
}
