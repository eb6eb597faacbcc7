import type { ProfileTexts } from '@/api/records/oc-character'

export type TextField = keyof ProfileTexts

interface ProfileText {
  field: TextField
  label: string
  limit: number
  placeholder: string
  /** What the service writes. */
  type: 'name' | 'personality' | 'mental' | 'biography'
  offer: string
  /** Said where a later one cannot be written without it. */
  missing?: string
  /** In a check. */
  checkedAs: string
}

/** In the order in which one follows from the other. */
export const profileTexts: ProfileText[] = [
  {
    field: 'name',
    label: '姓名',
    limit: 10,
    placeholder: '输入角色姓名（不低于2字）',
    type: 'name',
    offer: 'AI起名 -50 字包',
    missing: '请先填写角色姓名',
    checkedAs: '角色姓名',
  },
  {
    field: 'personality',
    label: '性格',
    limit: 100,
    placeholder: '描述角色性格',
    type: 'personality',
    offer: 'AI生成性格 -50 字包',
    missing: '请先填写或生成角色性格',
    checkedAs: '角色性格',
  },
  {
    field: 'mental_state',
    label: '心理状态',
    limit: 200,
    placeholder: '描述角色心理状态',
    type: 'mental',
    offer: 'AI生成心理 -50 字包',
    missing: '请先填写或生成角色心理状态',
    checkedAs: '心理状态',
  },
  {
    field: 'biography',
    label: '人物身份小传',
    limit: 500,
    placeholder: '描述角色背景故事',
    type: 'biography',
    offer: 'AI生成小传 -50 字包',
    checkedAs: '人物身份小传',
  },
]
