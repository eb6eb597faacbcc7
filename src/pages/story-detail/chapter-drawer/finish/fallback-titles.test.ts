import { expect, it } from 'vitest'
import type { ChapterQuest } from '@/api/records/world-story'
import { buildFallbackTitles } from './fallback-titles'

const pool = ['风波再起', '暗流涌动', '命运转折', '生死一线', '破局时刻']

it.each<[string, ChapterQuest, string[], string[]]>([
  [
    'the dangers that its characters will face and from its planned opening',
    { crisis_points: ['桥断', { desc: '灯灭' }, { crisis_type: '潮退' }], opening_hook: '信是湿的' },
    [],
    ['桥断,灯灭,潮退前夕', '桥断,灯灭,潮退爆发', '面对桥断,灯灭,潮退', '信是湿的', '从信是湿的开始'],
  ],
  [
    'the only danger that its characters will face',
    { crisis_points: '灯灭' },
    [],
    ['灯灭前夕', '灯灭爆发', '面对灯灭', ...pool.slice(0, 2)],
  ],
  [
    'the background of its story',
    { background: '北岸的灯一夜之间灭了七盏，没有人看见' },
    [],
    ['北岸的灯一夜之间灭了七盏', '在北岸的灯一夜之间', ...pool.slice(0, 3)],
  ],
  [
    'the key events of its plot and their numbers, such as 节点2',
    { key_nodes: [{}, '账本现世', { description: '潮退之夜' }] },
    ['账本现世'],
    ['节点2：账本现世', '潮退之夜', '节点3：潮退之夜', ...pool.slice(0, 2)],
  ],
  [
    'the direction of its plot, but none that were offered before',
    { direction: '逃' },
    pool.slice(0, 4),
    ['向着逃', '破局时刻', '深夜密谈', '意外重逢', '新的危机'],
  ],
])(
  'if AI suggests no titles for a chapter, the user is offered some that are made from %s',
  (_, quest, known, titles) => {
    expect(buildFallbackTitles(quest, known).map(({ title }) => title)).toEqual(titles)
  },
)
