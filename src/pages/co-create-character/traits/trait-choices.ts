import type { TraitName } from '@/api/records/oc-character'
import { OC_CODE_LABELS } from '@/components/character/code-labels'

interface Choice {
  code: string
  label: string
}

export const eras: Choice[] = [
  { code: 'modern', label: '🏙️ 现代' },
  { code: 'ancient', label: '🏯 古代' },
]

export const genders: Choice[] = [
  { code: 'male', label: '♂ 男' },
  { code: 'female', label: '♀ 女' },
  { code: 'unknown', label: '⚧ 特殊' },
]

/**
 * The traits of a new character, with the codes that the user can choose. Existing characters may have other codes.
 */
const traitCodes: [field: TraitName, title: string, codes: string][] = [
  [
    'occupation',
    '职业/身份',
    'commoner warrior merchant noble scholar ranger healer artisan entertainer outlaw',
  ],
  ['family_bg', '家庭出身', 'destitute common middle_class prominent mysterious'],
  ['wealth', '财富等级', 'penniless poor moderate wealthy rich'],
  ['alignment', '处世态度', 'lawful neutral selfish rebel chaotic'],
  ['social', '社交倾向', 'loner cautious sociable leader pleaser'],
  ['intellect', '智力风格', 'intuitive analytical cunning wise_fool genius'],
  ['motivation', '核心驱动力', 'revenge protect power wealth truth freedom recognition'],
  ['belief', '信仰/价值观', 'atheist religious nature family individualism utilitarian'],
  ['childhood', '童年经历', 'happy normal trauma spoiled wandering'],
  ['relationship', '情感状态', 'single secret_crush in_love heartbroken married bereaved'],
]

export const traitGroups = traitCodes.map(([field, title, codes]) => ({
  field,
  title,
  choices: codes.split(' ').map((code): Choice => ({ code, label: OC_CODE_LABELS[field]![code]! })),
}))
