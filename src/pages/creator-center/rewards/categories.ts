const categoryNames: Record<string, string> = {
  create: '创作',
  comic: '漫画',
  story: '故事',
  popular: '人气',
  read: '阅读',
  level: '等级',
  collect: '收集',
  persist: '坚持',
  keep: '坚持',
}

export const categoryName = (category = '') =>
  Object.hasOwn(categoryNames, category) ? categoryNames[category] : category || '成就'
