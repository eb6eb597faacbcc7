import { expect, test } from 'vitest'
import type { WorldOptions } from '@/api/records/world'
import { newPlan } from '../plan'
import { summaryOf } from './summary'

const catalogues = {
  eraDimensions: [
    { dim_key: 'war', dim_name: '战争', options: [{ option_key: 'w1', option_name: '刚刚停火' }] },
    { dim_key: 'faith', dim_name: '信仰', options: [{ option_key: 'f1', option_name: '万物有灵' }] },
  ],
  options: {
    power_sources: [{ id: 8, name: '无特殊力量' }],
    power_limits: [{ id: 9, name: '无限制条件' }],
    power_levels: [{ id: 2, name: '九境' }],
    map_styles: [{ id: 1, name: '古风水墨 留白写意' }],
  } as unknown as WorldOptions,
}

test.each([
  [
    'placeholders until the user has chosen its special powers, such as magic',
    { power_level: 2, power_limits: [1] },
    ['未选择', '未配置', '-'],
  ],
  [
    '无 (none) if the user has chosen "no special powers" and "no limits"',
    { power_sources: ['8'], power_level: 2, power_limits: [9] },
    ['未选择', '特殊力量: 无 / 等级: 九境 / 消耗: 无', '-'],
  ],
  [
    'the chosen traits of its era in the order in which they were offered to the user',
    { era: { faith: 'f1', war: 'w1' }, power_sources: [3], power_level: '2', map_style: '1' },
    ['刚刚停火 / 万物有灵', '特殊力量: 1种 / 等级: 九境', '古风水墨'],
  ],
  [
    'a dash in place of the chosen level of power if the service no longer offers that level',
    { era: { war: 'w9' }, power_sources: [3, 4], power_level: 9, power_limits: [1], map_style: 9 },
    ['未选择', '特殊力量: 2种 / 等级: - / 消耗: 1种', '-'],
  ],
])('the summary of a world shows %s', (_name, chosen, [era, rules, style]) => {
  const summary = summaryOf({ ...newPlan().config, ...chosen }, catalogues)
  expect(summary).toMatchObject({ 时代属性: era, 规则: rules, 地图风格: style })
})
