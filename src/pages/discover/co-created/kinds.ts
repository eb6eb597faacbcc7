const sortLabelsWith = (lastSort: Record<string, string>): Record<string, string> => ({
  hot: '最热',
  newest: '最新',
  most_liked: '最多赞',
  ...lastSort,
})

/** The search field and the sort options for each kind of work that users can share. */
export const kinds = {
  character: { placeholder: '搜索角色OC…', sorts: sortLabelsWith({ rising: '飙升' }) },
  world: { placeholder: '搜索世界大陆…', sorts: sortLabelsWith({ most_co_create: '最多共创' }) },
  comic: { placeholder: '搜索漫画故事…', sorts: sortLabelsWith({ most_participants: '最多参与' }) },
}
export type Kind = keyof typeof kinds
