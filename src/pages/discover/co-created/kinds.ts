const sortsWith = (last: Record<string, string>): Record<string, string> => ({
  hot: '最热',
  newest: '最新',
  most_liked: '最多赞',
  ...last,
})

/** What users have opened to others, by kind: how it is searched and sorted. */
export const kinds = {
  character: { placeholder: '搜索角色OC…', sorts: sortsWith({ rising: '飙升' }) },
  world: { placeholder: '搜索世界大陆…', sorts: sortsWith({ most_co_create: '最多共创' }) },
  comic: { placeholder: '搜索漫画故事…', sorts: sortsWith({ most_participants: '最多参与' }) },
}
export type Kind = keyof typeof kinds
