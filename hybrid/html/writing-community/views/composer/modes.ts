import type { PageQuery } from '@/platform/address'

export interface FieldSettings {
  label: string
  hint: string
  /** The maximum length of the text. */
  limit: number
}

/** What differs between the kinds of posts in the composer. */
export interface Mode {
  pageTitle: string
  submitLabel: string
  /** Answers have no title. */
  titleSettings?: FieldSettings
  bodySettings: FieldSettings
  /** Whether the photos are above the text fields instead of below them. */
  photosFirst?: boolean
  /** Whether the post is always sent as form data. Other posts are sent as JSON if they have no photos. */
  alwaysFormData?: boolean
  /**
   * The request parameters for the list of the author's own posts. If the service's reply to a new post was lost, the
   * app looks for the post in this list.
   */
  ownListQuery: { kind: string; mine: string; scope?: string }
}

export type ModeName = 'manuscript' | 'discussion' | 'help' | 'answer'

const modes: Record<ModeName, Mode> = {
  manuscript: {
    pageTitle: '投稿',
    submitLabel: '提交稿件',
    titleSettings: { label: '事件标题', hint: '给稿件加个标题', limit: 100 },
    bodySettings: { label: '原稿', hint: '写下或粘贴原稿…', limit: 20_000 },
    photosFirst: true,
    alwaysFormData: true,
    ownListQuery: { kind: 'manuscript', mine: 'posts' },
  },
  discussion: {
    pageTitle: '发起话题',
    submitLabel: '发布话题',
    titleSettings: { label: '话题标题', hint: '你想讨论什么？', limit: 30 },
    bodySettings: { label: '正文', hint: '补充背景、你的尝试或一个具体例子…', limit: 20_000 },
    alwaysFormData: true,
    ownListQuery: { kind: 'all', mine: 'qa', scope: 'circle' },
  },
  help: {
    pageTitle: '发布求助',
    submitLabel: '提交审核',
    titleSettings: { label: '求助标题', hint: '用一句话说明遇到的问题', limit: 100 },
    bodySettings: {
      label: '求助详情',
      hint: '说说你卡在哪里、试过什么，希望大家帮你解决什么…',
      limit: 6000,
    },
    ownListQuery: { kind: 'all', mine: 'qa', scope: 'help' },
  },
  answer: {
    pageTitle: '写回答',
    submitLabel: '发布回答',
    bodySettings: { label: '回答', hint: '分享你的做法、经验或理由…', limit: 20_000 },
    ownListQuery: { kind: 'all', mine: 'qa', scope: 'circle' },
  },
}

export const noteSettings: FieldSettings = {
  label: '编辑评语',
  hint: '有编辑评语的话，可以贴在这里',
  limit: 2000,
}

/** Returns the kind of post that the link to the composer asks for. */
export function modeOf({ kind, compose }: PageQuery): { name: ModeName; mode: Mode } {
  const name = compose === 'answer' ? 'answer' : (kind as ModeName)
  return { name, mode: modes[name] }
}
