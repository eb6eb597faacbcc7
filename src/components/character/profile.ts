import type { OcCharacter } from '@/api/records/oc-character'
import { OC_CODE_LABELS } from './code-labels'

export const PROFILE_FIELD_LABELS: Record<string, string> = {
  name: '姓名',
  race_code: '种族',
  gender: '性别',
  age: '年龄',
  era: '时代',
  occupation: '职业·身份',
  alignment: '处世态度',
  motivation: '核心驱动力',
  belief: '信仰·价值观',
  relationship: '情感状态',
  intellect: '智力风格',
  family_bg: '家庭出身',
  wealth: '财富等级',
  social: '社交倾向',
  childhood: '童年经历',
  personality: '性格',
  mental_state: '心理状态',
  biography: '人物小传',
}

export const PROFILE_ALL_KEYS: readonly string[] = Object.keys(PROFILE_FIELD_LABELS)
/** The fields that the page of a character shows at once. The button 查看完整档案 opens a sheet with all fields. */
export const PROFILE_BASIC_KEYS = PROFILE_ALL_KEYS.slice(0, 12)

export const PROFILE_FIELD_ICONS: Record<string, string> = {
  name: 'fa-id-card',
  race_code: 'fa-globe',
  gender: 'fa-venus-mars',
  age: 'fa-clock',
  era: 'fa-layer-group',
  occupation: 'fa-user-tie',
  alignment: 'fa-shield-halved',
  motivation: 'fa-bolt',
  belief: 'fa-heart',
  relationship: 'fa-user-group',
  intellect: 'fa-lightbulb',
  family_bg: 'fa-home',
  wealth: 'fa-gem',
  social: 'fa-comments',
  childhood: 'fa-seedling',
  personality: 'fa-face-smile',
  mental_state: 'fa-brain',
  biography: 'fa-book-open',
}
export const profileFieldIcon = (key: string) => PROFILE_FIELD_ICONS[key] ?? 'fa-circle-info'

export interface ProfileField {
  key: string
  label: string
  value: string
}

/**
 * Returns the non-empty fields of a character in the order of `keys`. Some fields, such as `occupation`, contain a
 * code: it is replaced by its label, or shown as it is if there is no label.
 */
export function buildProfileFields(
  character: Partial<OcCharacter> | null | undefined,
  keys: readonly string[],
): ProfileField[] {
  const values: Record<string, unknown> = { ...character }
  return keys
    .filter((key) => (values[key] ?? '') !== '')
    .map((key) => ({
      key,
      label: PROFILE_FIELD_LABELS[key] ?? key,
      value:
        key === 'age'
          ? `${values.age}岁`
          : (OC_CODE_LABELS[key]?.[String(values[key])] ?? String(values[key])),
    }))
}
