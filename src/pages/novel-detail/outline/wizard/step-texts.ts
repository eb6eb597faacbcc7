/** The words of the steps that hold a text. */
export const stepTexts = {
  background: {
    title: '故事背景设定',
    text: 'AI已为您生成了故事背景设定，您可以查看并修改',
    placeholder: '故事背景设定将在这里显示...',
    limit: 2000,
    wait: { title: 'AI正在为您构思故事背景', line: '精心打磨每一个细节，为您呈现最精彩的故事世界' },
    skip: '我已有角色，点击直接填写',
  },
  plot: {
    title: '故事主要情节',
    text: 'AI已为您生成了故事主要情节，您可以查看并修改',
    placeholder: '故事情节将在这里显示...',
    limit: 5000,
    wait: { title: 'AI正在为您设计故事主线', line: '精心编织每一个情节，让故事扣人心弦' },
    skip: '我已有亮点&简介，点击直接填写',
  },
  highlights: {
    title: '亮点&简介',
    text: 'AI已为您生成了亮点&简介，您可以查看并修改。确认无误后点击完成即可创建大纲',
    placeholder: '主题亮点将在这里显示...',
    limit: 500,
    wait: { title: 'AI正在为您提炼故事亮点', line: '挖掘作品的核心价值，让故事更具感染力' },
  },
}
export type WrittenStep = keyof typeof stepTexts
