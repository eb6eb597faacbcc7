import { expect, test } from 'vitest'
import type { WorldOptions } from '@/api/records/world'
import { newPlan } from './plan'
import { buildWorldContext } from './world-context'

const catalogues = {
  eraDimensions: [
    { dim_key: 'war', dim_name: '战争', options: [{ option_key: 'w1', option_name: '刚刚停火' }] },
  ],
  options: {
    power_sources: [{ id: 3, name: '元素魔法' }],
    power_levels: [{ id: 2, name: '九境' }],
    power_limits: [],
    map_styles: [{ id: 1, name: '古风水墨 留白写意' }],
  } as unknown as WorldOptions,
}
const chosen = {
  ...newPlan().config,
  era: { war: 'w1', lost: 'x' },
  power_sources: [3, 9],
  power_level: 2,
  map_style: 1,
}

test.each([
  [
    'says that nothing is decided yet if the user has chosen nothing',
    newPlan().config,
    true,
    ['用户尚未详细设定世界观。'],
  ],
  [
    'contains the choices for the era as codes, without their Chinese names, if a short version is asked for',
    chosen,
    false,
    ['时代设定：war=w1，lost=x', '特殊力量：元素魔法、9', '等级体系：九境'],
  ],
  [
    'contains the Chinese names of the chosen options if a detailed version is asked for',
    chosen,
    true,
    ['时代设定：战争：刚刚停火，lost：x', '特殊力量：元素魔法、9', '等级体系：九境', '地图风格：古风水墨'],
  ],
])('the description of a world that is sent to AI %s', (_name, config, detailed, lines) => {
  expect(buildWorldContext(config, catalogues, detailed).split('\n')).toEqual(lines)
})
