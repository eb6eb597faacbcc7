import type { StoryCharacter } from '@/components/creation/story/cast'
import type { CharacterField } from '@/components/creation/story/character-form.vue'
import { passes } from '@/components/creation/checks'

export const characterLimits = { protagonists: 10, supportings: 30 }
const longestName = 10

export const characterFields: CharacterField[] = [
  { field: 'name', label: '角色名称', placeholder: '请输入角色名称', limit: 20 },
  { field: 'gender', label: '性别', placeholder: '请输入性别', limit: 2, short: true },
  { field: 'age', label: '年龄', placeholder: '如：18岁、少年、老人', limit: 5, short: true },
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

const keptFields = ['relationships', ...characterFields.map(({ field }) => field)]
/** Nothing that its author cannot see, except who it is to others. */
export const keepOfCharacter = (character: StoryCharacter): StoryCharacter =>
  Object.fromEntries(Object.entries(character).filter(([field]) => keptFields.includes(field)))

export function acceptsCharacter(character: StoryCharacter) {
  const name = String(character.name ?? '')
  return passes([
    [!name.trim(), '请输入角色姓名'],
    [name.length > longestName, `姓名不能超过${longestName}个字`],
  ])
}
