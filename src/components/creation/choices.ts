/** Texts and options of the first steps of a new work. They are passed to `choice-step`. */
export const typeChoice = (shortStoryText: string) => ({
  title: '选择创作类型',
  text: '请选择您要创作的作品类型',
  noChoiceText: '请选择创作类型',
  choices: [
    { value: 'long' as const, icon: '📚', name: '长篇小说', text: '多章节 · 大纲 · 角色' },
    { value: 'short' as const, icon: '📖', name: '短篇小说', text: shortStoryText },
  ],
})

export const audienceChoice = {
  title: '选择小说受众',
  text: '请选择您的小说主要面向的读者群体',
  noChoiceText: '请选择小说受众',
  choices: [
    { value: 'male' as const, icon: '👨', name: '男频', text: '玄幻 · 都市 · 历史' },
    { value: 'female' as const, icon: '👩', name: '女频', text: '言情 · 穿越 · 种田' },
  ],
}
