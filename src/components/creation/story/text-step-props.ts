/** Titles, hints and limits of the steps in which the background and the plot of a story are written. */
export const textStepProps = {
  background: {
    title: '故事背景设定',
    aiTextIntro: 'AI已为您生成了故事背景设定，您可以查看并修改',
    ownTextIntro: '请填写故事背景设定，之后可以随时修改',
    placeholder: '故事背景设定将在这里显示...',
    limit: 2000,
    wait: { title: 'AI正在为您构思故事背景', line: '精心打磨每一个细节，为您呈现最精彩的故事世界' },
    skipLabel: '我已有角色，点击直接填写',
  },
  plot: {
    title: '故事主要情节',
    aiTextIntro: 'AI已为您生成了故事主要情节，您可以查看并修改',
    ownTextIntro: '请填写故事主要情节，之后可以随时修改',
    placeholder: '故事情节将在这里显示...',
    limit: 5000,
    wait: { title: 'AI正在为您设计故事主线', line: '精心编织每一个情节，让故事扣人心弦' },
  },
}
