import { tableOf } from '../../core/rows.ts'
import type { CharacterRow, RelationRow } from '../rows.ts'

type Facts = [
  name: string,
  gender: string,
  age: string,
  identity: string,
  personality: string,
  biography: string,
]

const character = (
  id: number,
  type: CharacterRow['type'],
  [name, gender, age, identity, personality, biography]: Facts,
  more: Partial<CharacterRow> = {},
): CharacterRow => ({
  id,
  novel_id: 1,
  name,
  gender,
  age,
  identity,
  personality,
  biography,
  type,
  exit_chapter: null,
  ...more,
})

const peopleOnTheFerry = (
  [
    [
      'protagonist',
      '阿满',
      '女',
      '十九岁',
      '替父亲值夜的船工',
      '倔强，怕黑但不肯说',
      '在船上长大，从没坐过别人的船。',
    ],
    [
      'supporting',
      '船长',
      '男',
      '五十八岁',
      '渡轮的最后一任船长',
      '寡言',
      '把每一次靠岸都记在一本湿过水的簿子里。',
    ],
    ['supporting', '第八位乘客', '其他', '看不出年纪', '', '礼貌，几乎不眨眼', '手里的票是二十年前的。'],
  ] as const
).map(([type, ...facts], index) => character(8 + index, type, [...facts], { novel_id: 3 }))

export const seedCharacters = () =>
  tableOf([
    character(
      1,
      'protagonist',
      ['沈渡', '男', '二十七岁', '归来的旧人', '沉默、固执', '三年前离开渡口，如今被所有人当作陌生人。'],
      { is_required_next_chapter: 1, current_situation: '在城北的铁匠铺前等人开门' },
    ),
    character(2, 'protagonist', [
      '顾临舟',
      '男',
      '二十九岁',
      '守灯人',
      '温和，从不把话说完',
      '笑之前总要先抿嘴。',
    ]),
    character(
      3,
      'supporting',
      ['苏晴', '女', '二十四岁', '听雨楼的医女', '嘴硬心软', '会认每一种纸的产地。'],
      { is_required_next_chapter: 1 },
    ),
    character(4, 'supporting', ['罗叔', '男', '六十岁', '船家', '胆小，念旧', '装作不认得沈渡。']),
    character(5, 'supporting', ['白芷', '女', '二十六岁', '药铺掌柜', '精明', '从不提起自己的来处。']),
    character(6, 'supporting', ['陆巡检', '男', '四十岁', '市舶司巡检', '多疑', '查沉船案查了十二年。'], {
      exit_chapter: 12,
    }),
    character(7, 'supporting', ['掌灯的孩子', '其他', '看不出年纪', '', '不说话', '脚下没有影子。'], {
      exit_chapter: 40,
    }),
    ...peopleOnTheFerry,
  ])

const relation = (
  id: number,
  from: number,
  to: number,
  relationship: string,
  description: string,
  directional = false,
): RelationRow => ({ id, novel_id: 1, from, to, relationship, description, directional })

export const seedRelations = () =>
  tableOf([
    relation(1, 1, 2, '旧友', '各藏半张地图。'),
    relation(2, 1, 3, '半枚玉佩', '谁也没有先开口。'),
    relation(3, 4, 1, '亏欠', '三年前送他离开的也是这个人。', true),
    relation(4, 6, 2, '追查', '认定他知道沉船的真相。', true),
    relation(5, 5, 3, '同行', '一个开方，一个抓药。'),
    { ...relation(6, 8, 9, '师徒', '她的第一个绳结是他教的。'), novel_id: 3 },
    { ...relation(7, 10, 8, '见过', '二十年前，在她出生的那一晚。', true), novel_id: 3 },
  ])
