/** The aspects of a scene that can be analysed. On the buttons, 学 is put in front of their names. */
export const dimensions = {
  opening: '开局',
  climax: '高潮',
  twist: '转折',
  dialogue: '对话',
  rhythm: '节奏',
  conflict: '冲突',
  emotion: '情绪',
  suspense: '悬念',
  character: '人设',
  description: '描写',
  scene: '场景',
  combat: '战斗',
  romance: '感情戏',
  humor: '幽默',
  foreshadowing: '伏笔',
  pacing: '张弛',
  atmosphere: '氛围',
  psychology: '心理',
  intro: '切入点',
}
export type Dimension = keyof typeof dimensions

export const headingOf = (dimension: unknown) => `${dimensions[dimension as Dimension] ?? '文本'}分析`
