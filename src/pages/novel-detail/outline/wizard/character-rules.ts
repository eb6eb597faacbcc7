import type { PlannedCharacter } from '@/api/records/character'
import type { CharacterField } from '@/components/creation/story/character-form.vue'
import { containsSensitiveText } from '@/shell/text-checks'
import { showPageAlert } from '../../page-dialogs'

export const maxCharacterCounts = { protagonists: 5, supportings: 10 }

export const characterFields: CharacterField[] = [
  { field: 'name', label: '姓名', placeholder: '请输入姓名', limit: 10 },
  { field: 'gender', label: '性别', placeholder: '如：男', limit: 2, halfWidth: true },
  { field: 'age', label: '年龄', placeholder: '如：18岁', limit: 50, halfWidth: true },
  { field: 'personality', label: '性格', placeholder: '请输入性格特征', limit: 100, rows: 2 },
  { field: 'identity', label: '身份', placeholder: '请输入身份', limit: 200 },
  {
    field: 'biography',
    label: '人物小传',
    placeholder: '请输入人物小传（不超过500字）',
    limit: 500,
    rows: 5,
  },
]

function problemOf(character: PlannedCharacter): string | undefined {
  if (!String(character.name ?? '').trim()) return '请输入角色姓名'
  if (containsSensitiveText(character.name)) return '角色名称包含敏感词汇，请重新输入'
  const tooLongField = characterFields.find(
    ({ field, limit = Infinity }) => String(character[field] ?? '').length > limit,
  )
  return tooLongField && `${tooLongField.label}不能超过${tooLongField.limit}个字`
}

/** Returns true if the character can be saved. Otherwise tells the user what to correct. */
export function checkCharacter(character: PlannedCharacter) {
  const problem = problemOf(character)
  if (problem) void showPageAlert(problem)
  return !problem
}
