import { ref } from 'vue'
import { showConfirm } from '@/shell/dialogs'
import { continentsOverlap } from './geography/continents'
import { unsavedPlaceNames } from './geography/naming-options'
import { stepNumbers, type WorldPlan } from './plan'
import { textsInRules } from './rules/rule-texts'
import { activeLevelSystem } from './rules/useRules'
import type { useClickLock } from './useClickLock'
import type { useWorldDraft } from './useWorldDraft'

export const stepNames = ['时代', '规则', '地理', '风格', '确认']

interface StepsOptions {
  eraComplete: () => boolean
  unsavedRuleNames: () => string[]
  clickLock: ReturnType<typeof useClickLock>
  draft: ReturnType<typeof useWorldDraft>
  moderateTexts: (texts: ReturnType<typeof textsInRules>, prefix: string) => Promise<boolean>
  showMessage: (text: string) => void
}

/** If the user has typed texts in a dialog without saving them, asks whether to go on without these texts. */
async function confirmUnsaved(unsaved: string[]) {
  const names = unsaved.map((name) => `「${name}」`).join('')
  const question = `${names}里填写的内容还没有保存。不保存就继续吗？世界发布后将无法再编辑。`
  return !unsaved.length || showConfirm(question, { confirmText: '继续', cancelText: '返回保存' })
}

/** Moves through the steps of the wizard, and checks each step before the next one opens. */
export function useSteps(plan: WorldPlan, options: StepsOptions) {
  const { eraComplete, unsavedRuleNames, clickLock, draft, moderateTexts, showMessage } = options
  const isLeavingGeography = ref(false)

  /** Returns a message about what the user still has to choose in this step, or an empty text. */
  function missingChoiceMessage() {
    const { power_sources, power_level } = plan.config
    if (plan.currentStep === stepNumbers.era && !eraComplete()) return '请先完成所有时代维度设定'
    if (plan.currentStep !== stepNumbers.rules) return ''
    if (!power_sources.length) return '请先选择这个世界有无特殊力量'
    return power_level === null ? '请先选择有无等级体系' : ''
  }

  async function advanceWorldStep() {
    const from = plan.currentStep
    const reason = missingChoiceMessage()
    if (reason) return showMessage(reason)
    if (from === stepNumbers.rules) {
      if (!(await confirmUnsaved(unsavedRuleNames()))) return
      const texts = textsInRules(plan.ruleConfigs, activeLevelSystem(plan))
      if (!(await moderateTexts(texts, '检测到自定义规则中存在不合规内容，请修改后再继续：'))) return
    }
    if (plan.currentStep === from) plan.currentStep = Math.min(from + 1, stepNumbers.confirm)
  }

  function nextWorldStep() {
    if (clickLock.tryClickLock(1200)) void advanceWorldStep()
  }

  function previousWorldStep() {
    if (clickLock.tryClickLock(600)) plan.currentStep = Math.max(plan.currentStep - 1, stepNumbers.era)
  }

  async function saveAndAdvance() {
    if (!plan.continents.length) return showMessage('请至少添加一个大陆')
    if (continentsOverlap(plan.continents)) return showMessage('大陆之间存在重叠，请调整位置后再保存')
    if (!(await confirmUnsaved(unsavedPlaceNames(plan.continents)))) return
    if (!(await draft.saveLayoutWithDraft())) return
    await draft.saveWorldRules()
    clickLock.holdClickLock(500)
    await advanceWorldStep()
  }

  /** Saves the continents and the rules on the service before the next step opens. */
  async function leaveGeographyStep() {
    if (isLeavingGeography.value || !clickLock.tryClickLock(3000)) return
    isLeavingGeography.value = true
    await saveAndAdvance()
    isLeavingGeography.value = false
  }

  return { nextWorldStep, previousWorldStep, advanceWorldStep, leaveGeographyStep, isLeavingGeography }
}
