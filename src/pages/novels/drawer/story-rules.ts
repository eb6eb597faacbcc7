import type { PlannedCharacter } from '@/api/records/character'
import { checkOrToast } from '@/components/creation/checks'
import { hasCharacters } from '@/components/creation/story/cast'
import type { CharacterField } from '@/components/creation/story/character-form.vue'
import type { StoryRules } from '@/components/creation/story/useShortStory'
import { showAlert } from '@/shell/dialogs'

export const storyRules: StoryRules = {
  defaultLength: 20_000,
  lengthProblem: '请输入6000-100000之间的字数',
  priceQuestions: {
    length: 'AI生成故事背景将消耗500字包，确定继续吗？',
    background: 'AI生成角色设定将消耗500字包，确定继续吗？',
    cast: 'AI生成故事主要情节将消耗1500字包，确定继续吗？',
  },
  stepAfterFailedCast: 'cast',
  checkSkip(step, story) {
    const problem =
      step === 'background' && !story.story_background.trim()
        ? '故事背景不可为空，请填写故事背景后再跳过'
        : step === 'cast' && !hasCharacters(story)
          ? '请至少添加一个角色（主角或配角）后再跳过'
          : ''
    if (problem) void showAlert(problem)
    return !problem
  },
}

const maxNameLength = 10

const fields: CharacterField[] = [
  { field: 'name', label: '角色名称', placeholder: '请输入角色名称', limit: 20 },
  { field: 'gender', label: '性别', placeholder: '请输入性别', limit: 2, halfWidth: true },
  { field: 'age', label: '年龄', placeholder: '如：18岁、少年、老人', limit: 5, halfWidth: true },
  { field: 'identity', label: '身份', placeholder: '如：剑修、商人、王爷', limit: 20 },
  { field: 'personality', label: '性格', placeholder: '请输入角色性格特点', limit: 20, rows: 2 },
  {
    field: 'biography',
    label: '人物小传',
    placeholder: '请输入人物小传（不超过100字）',
    limit: 100,
    rows: 4,
  },
]

const savedFields = ['relationships', ...fields.map(({ field }) => field)]
/** Removes the fields that the form does not show, except the relations to other characters. */
const toSavedCharacter = (character: PlannedCharacter): PlannedCharacter =>
  Object.fromEntries(Object.entries(character).filter(([field]) => savedFields.includes(field)))

function checkCharacter(character: PlannedCharacter) {
  const name = String(character.name ?? '')
  return checkOrToast([
    [!name.trim(), '请输入角色姓名'],
    [name.length > maxNameLength, `姓名不能超过${maxNameLength}个字`],
  ])
}

/** Props of the component `StorySteps` in the creation drawer: hints, and rules for the characters. */
export const storyStepOptions = {
  lengthTexts: {
    text: '请输入您希望短篇大概要写多少字，这将帮助我们生成更符合预期的大纲',
    placeholder: '请输入目标字数（0-100000）',
    hint: '💡 目标字数仅作参考，实际生成字数取决于您的故事主要情节',
  },
  characterRules: { fields, checkCharacter, toSavedCharacter },
}
