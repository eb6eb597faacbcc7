import { expect, test } from 'vitest'
import { proposedLevelSystem } from './option-fields'
import { textsInRules } from './rule-texts'

const fieldsJson = (values: Record<string, string>) =>
  JSON.stringify({ fields: Object.entries(values).map(([key, value]) => ({ key, default: value })) })

test('when the user chooses a system of power levels, its fields are filled with the texts that the service proposes', () => {
  const summary = '境'.repeat(35)
  const option = { id: 1, name: '九境', fields_json: fieldsJson({ 体系概述: summary, 提升方式: '渡劫' }) }
  expect(proposedLevelSystem(option)).toEqual({
    system_name: summary.slice(0, 20),
    system_desc: summary,
    breakthrough_desc: '渡劫',
    power_gap_desc: '',
    promotion_way: '渡劫',
    levels: [],
  })
})

test('a new system of power levels has only a name if its default values cannot be read', () => {
  const option = { id: 1, name: '九境', fields_json: '{"fields', default_levels_json: '[{' }
  expect(proposedLevelSystem(option)).toMatchObject({ system_name: '九境', system_desc: '', levels: [] })
})

test('the check for forbidden content covers all texts in the rules of a world, and names the field of each', () => {
  const rule = (option_id: number, custom_name: string, fields: Record<string, string>) => ({
    option_id,
    custom_name,
    fields,
  })
  const texts = textsInRules(
    {
      power_sources: { 12: rule(12, '听雨诀', { 来源: '' }), 3: rule(3, '', { 来源: '雨' }) },
      power_limits: { 2: rule(2, '折寿', { 代价: '一日' }) },
    },
    {
      option_id: 1,
      system_name: '九境',
      system_desc: '',
      breakthrough_desc: '渡劫',
      power_gap_desc: '',
      promotion_way: '',
      levels: [
        { name: '练气', desc: '', features: '' },
        { name: '', desc: '', features: '飞行' },
      ],
    },
  )
  expect(texts.map(({ text, label }) => `${label}: ${text}`)).toEqual([
    '特殊力量【】- 来源: 雨',
    '特殊力量【听雨诀】- 自定义名称: 听雨诀',
    '消耗条件【折寿】- 自定义名称: 折寿',
    '消耗条件【折寿】- 代价: 一日',
    '等级体系 - 体系名称: 九境',
    '等级体系 - 晋升条件: 渡劫',
    '等级体系 - 第1级名称: 练气',
    '等级体系 - 第2级特征: 飞行',
  ])
})
