import type { PlannedCharacter } from '@/api/records/character'
import { sensitiveTextCheck, checkOrToast } from '@/components/creation/checks'
import type { CharacterField } from '@/components/creation/story/character-form.vue'
import { isStoryLength, type StoryRules } from '@/components/creation/story/useShortStory'
import { auditBeforeContinue } from './audit'

const lengthProblem = '请输入有效的目标字数（6000-100000）'

export const storyRules: StoryRules = {
  lengthProblem,
  priceQuestions: {
    length: 'AI生成故事背景将消耗300字包，确定继续吗？',
    background: 'AI生成角色设定将消耗500字包，确定继续吗？',
    cast: 'AI生成故事情节将消耗1500字包，确定继续吗？',
  },
  confirmText: '确定',
  stepAfterFailedCast: 'background',
  extraRelationFields: { character_id: null, type: 'other', directional: false },
  canLeaveWhileWriting: true,
  checkSkip: (step, { target_words }) =>
    step !== 'length' || checkOrToast([[!isStoryLength(target_words), lengthProblem]]),
}

const fields: CharacterField[] = [
  { field: 'name', label: '角色名称', placeholder: '请输入角色名称' },
  { field: 'description', label: '角色描述', placeholder: '请输入角色描述', limit: 500, rows: 6 },
]

const newCharacter = { gender: '', age: '', identity: '', personality: '', biography: '', relationships: [] }

/** Props of the component `StorySteps` on this page: hints, length limits, and rules for the characters. */
export const storyStepOptions = {
  lengthTexts: {
    text: '请输入您希望短篇大概要写多少字',
    placeholder: '请输入目标字数（6000-100000）',
    hint: '💡 目标字数仅作参考，实际生成字数取决于您的故事主要情节',
  },
  limits: { background: 500, plot: 2000 },
  characterRules: {
    formTitle: '编辑角色',
    fields,
    checkCharacter: async ({ name = '', description }: PlannedCharacter) =>
      checkOrToast([
        [!name.trim(), '请输入角色名称'],
        sensitiveTextCheck('角色名称', name),
        sensitiveTextCheck('角色描述', description),
      ]) && auditBeforeContinue([name, description]),
    toSavedCharacter: (typed: PlannedCharacter, former?: PlannedCharacter) =>
      former ? typed : { ...newCharacter, ...typed },
  },
}
