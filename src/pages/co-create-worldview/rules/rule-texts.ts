import type { LevelSystem, RuleConfig } from '@/api/records/world'
import type { CheckedText } from '@/composables/useModeration'
import type { RuleConfigs } from '../plan'

const textsOfRules = (kind: string, configs: Record<string, RuleConfig>) =>
  Object.values(configs).flatMap(({ custom_name, fields }) => [
    { text: custom_name, label: `${kind}【${custom_name}】- 自定义名称` },
    ...Object.entries(fields).map(([key, text]) => ({ text, label: `${kind}【${custom_name}】- ${key}` })),
  ])

const textsOfLevels = (system: LevelSystem) => [
  { text: system.system_name, label: '等级体系 - 体系名称' },
  { text: system.system_desc, label: '等级体系 - 体系概述' },
  { text: system.breakthrough_desc, label: '等级体系 - 晋升条件' },
  { text: system.power_gap_desc, label: '等级体系 - 等级间差距' },
  { text: system.promotion_way, label: '等级体系 - 提升方式' },
  ...system.levels.flatMap(({ name, desc, features }, index) => [
    { text: name, label: `等级体系 - 第${index + 1}级名称` },
    { text: desc, label: `等级体系 - 第${index + 1}级简述` },
    { text: features, label: `等级体系 - 第${index + 1}级特征` },
  ]),
]

/** Collects everything that the user has written about the rules, so that the service can check it. */
export const textsInRules = (configs: RuleConfigs, system: LevelSystem | null): CheckedText[] =>
  [
    ...textsOfRules('特殊力量', configs.power_sources),
    ...textsOfRules('消耗条件', configs.power_limits),
    ...(system ? textsOfLevels(system) : []),
  ].filter(({ text }) => text)
