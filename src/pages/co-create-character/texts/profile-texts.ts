import type { ProfileTexts } from '@/api/records/oc-character'

export type ProfileTextName = keyof ProfileTexts

interface ProfileField {
  field: ProfileTextName
  label: string
  limit: number
  placeholder: string
  /** What AI is asked to write, as the service calls it. */
  generateType: 'name' | 'personality' | 'mental' | 'biography'
  buttonText: string
  /** Shown if this text is still empty when the user lets AI write a text further down in the form. */
  missingAlert?: string
  /** The name of this text in the warning about forbidden content. */
  moderationLabel: string
}

/** In the order of the form. AI writes each text on the basis of those above it. */
export const profileFields: ProfileField[] = [
  {
    field: 'name',
    label: '姓名',
    limit: 10,
    placeholder: '输入角色姓名（不低于2字）',
    generateType: 'name',
    buttonText: 'AI起名 -50 字包',
    missingAlert: '请先填写角色姓名',
    moderationLabel: '角色姓名',
  },
  {
    field: 'personality',
    label: '性格',
    limit: 100,
    placeholder: '描述角色性格',
    generateType: 'personality',
    buttonText: 'AI生成性格 -50 字包',
    missingAlert: '请先填写或生成角色性格',
    moderationLabel: '角色性格',
  },
  {
    field: 'mental_state',
    label: '心理状态',
    limit: 200,
    placeholder: '描述角色心理状态',
    generateType: 'mental',
    buttonText: 'AI生成心理 -50 字包',
    missingAlert: '请先填写或生成角色心理状态',
    moderationLabel: '心理状态',
  },
  {
    field: 'biography',
    label: '人物身份小传',
    limit: 500,
    placeholder: '描述角色背景故事',
    generateType: 'biography',
    buttonText: 'AI生成小传 -50 字包',
    moderationLabel: '人物身份小传',
  },
]
