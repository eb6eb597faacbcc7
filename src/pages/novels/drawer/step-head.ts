import { flows, type CreationStep, type CreationType } from '@/components/creation/flow'

const stepNames: Record<CreationStep, string> = {
  type: '类型',
  audience: '受众',
  idea: '思路',
  template: '模板',
  length: '字数',
  background: '背景',
  cast: '角色',
  plot: '情节',
  info: '信息',
  cover: '封面',
  result: '完成',
  done: '',
}

type Titles = Partial<Record<CreationStep, string>>
const coverTitles: Titles = { cover: '封面选择', result: '生成封面' }
const longTitles: Titles = { ...coverTitles, info: '创作新小说', done: '创作新小说' }

/** Returns the title of a wizard step, and the names of all steps for the progress bar. */
export function getStepHeader(type: CreationType | '', step: CreationStep) {
  if (type !== 'short' || step === 'type')
    return {
      title: longTitles[step] ?? '创建新小说',
      /** Whether the header shows the note 本内容由AI生成. */
      showsAiNote: step !== 'idea' && step !== 'template',
      names: flows.long.slice(0, -1).map((step) => stepNames[step]),
      currentIndex: flows.long.indexOf(step),
    }
  // The progress bar shows the last step, 完成, only when the user has reached it.
  const visibleSteps = flows.short.slice(1, step === 'result' ? -1 : -2)
  return {
    title: coverTitles[step] ?? '创建短篇小说',
    showsAiNote: step !== 'idea' && step !== 'template' && step !== 'info',
    names: visibleSteps.map((step) => (step === 'info' ? '命名' : stepNames[step])),
    currentIndex: visibleSteps.indexOf(step),
  }
}
