export const sections = [
  { key: 'oc', label: 'OC' },
  { key: 'recommend', label: '推荐' },
  { key: 'circle', label: '创作圈' },
] as const
export type Section = (typeof sections)[number]['key']
