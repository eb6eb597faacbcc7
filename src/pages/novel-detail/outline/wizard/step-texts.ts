import { textStepProps } from '@/components/creation/story/text-step-props'

/** The titles, hints and placeholders of the steps in which the user or the AI writes a text. */
export const stepTexts = {
  background: textStepProps.background,
  plot: { ...textStepProps.plot, skipLabel: '我已有亮点&简介，点击直接填写' },
  highlights: {
    title: '亮点&简介',
    aiTextIntro: 'AI已为您生成了亮点&简介，您可以查看并修改。确认无误后点击完成即可创建大纲',
    ownTextIntro: '请填写亮点&简介，确认无误后点击完成即可创建大纲',
    placeholder: '主题亮点将在这里显示...',
    limit: 500,
    wait: { title: 'AI正在为您提炼故事亮点', line: '挖掘作品的核心价值，让故事更具感染力' },
  },
}
export type WrittenStep = keyof typeof stepTexts
