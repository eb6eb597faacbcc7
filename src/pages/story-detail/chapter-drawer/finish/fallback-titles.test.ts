import { expect, it } from 'vitest'
import type { ChapterQuest } from '@/api/records/world-story'
import { buildFallbackTitles } from './fallback-titles'

const pool = ['风波再起', '暗流涌动', '命运转折', '生死一线', '破局时刻']

it.each<[string, ChapterQuest, string[], string[]]>([
  [
    'the dangers in the plan of the chapter, and then from its planned opening',
    { crisis_points: ['桥断', { desc: '灯灭' }, { crisis_type: '潮退' }], opening_hook: '信是湿的' },
    [],
    ['桥断,灯灭,潮退前夕', '桥断,灯灭,潮退爆发', '面对桥断,灯灭,潮退', '信是湿的', '从信是湿的开始'],
  ],
  [
    'the danger in the plan of the chapter, even if the service sends a single text in place of a list',
    { crisis_points: '灯灭' },
    [],
    ['灯灭前夕', '灯灭爆发', '面对灯灭', ...pool.slice(0, 2)],
  ],
  [
    'the beginning of its background if nothing else is known about the chapter',
    { background: '北岸的灯一夜之间灭了七盏，没有人看见' },
    [],
    ['北岸的灯一夜之间灭了七盏', '在北岸的灯一夜之间', ...pool.slice(0, 3)],
  ],
  [
    'the key events of the plot, which keep their numbers even if an event before them is empty',
    { key_nodes: [{}, '账本现世', { description: '潮退之夜' }] },
    ['账本现世'],
    ['节点2：账本现世', '潮退之夜', '节点3：潮退之夜', ...pool.slice(0, 2)],
  ],
  [
    'the direction of the plot, but leaves out titles that are only one Chinese character long or were already offered',
    { direction: '逃' },
    pool.slice(0, 4),
    ['向着逃', '破局时刻', '深夜密谈', '意外重逢', '新的危机'],
  ],
])('if AI suggests no titles for a chapter, the app makes some from %s', (_, quest, known, titles) => {
  expect(buildFallbackTitles(quest, known).map(({ title }) => title)).toEqual(titles)
})
