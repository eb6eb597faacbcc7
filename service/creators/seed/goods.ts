/*
 * Builds the first stock of the points mall from three sources: the gift list, the adventure names
 * and a selection of the character styles. `seedGoods` brings them into one shape, interleaves
 * them and numbers the result from 1. The ids therefore depend on the position in the final list,
 * and moving or inserting goods shifts the ids of all that follow.
 */
import { picture } from '../../core/pictures.ts'
import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import type { StyleRow } from '../../characters/rows.ts'
import type { GoodsRow } from '../rows.ts'

const gifts: [name: string, sign: string, points_cost: number, stock: number, text: string][] = [
  ['渡口灯笼', '灯', 20, 12, '手糊的纸灯笼，配一截蜡烛。'],
  ['长夜渡明信片', '舟', 5, 80, '一套六张，印着渡口的四季。'],
  ['听雨笔记本', '册', 45, 30, '米黄内页，不洇墨。'],
  ['青瓷笔搁', '瓷', 120, 4, '三座远山，正好放一支笔。'],
  ['旧船票书签', '票', 8, 0, '黄铜书签，背面有站名。'],
  ['掌灯帆布包', '包', 88, 16, '装得下一台电脑和一把伞。'],
  ['落墨钢笔', '墨', 360, 6, 'F尖，附一瓶松烟墨水。'],
  ['创作者年历', '历', 60, 40, '每个月一句写作者的话。'],
]
const adventures = ['雨夜访客', '山中来客', '无人灯塔', '旧戏台', '雪中客栈', '末班渡轮']

/** Character styles that are sold for points, in limited numbers. */
const limitedStyles = (styles: Table<StyleRow>) =>
  rowsOf(styles).filter(
    ({ id, part_code }) =>
      id % 3 === 0 && ['clothing_set', 'hair', 'portrait_background'].includes(part_code),
  )

export function seedGoods(styles: Table<StyleRow>) {
  // The price decides two fields: above 50 points a gift gets the category tag, above 100 it is
  // limited to one per user. The bag for 88 has the tag but no limit of 1, the brush rest for 120
  // has both.
  const physical = gifts.map(([name, sign, points_cost, stock, description]) => ({
    name,
    points_cost,
    stock,
    description,
    goods_type: 'physical',
    goods_type_text: '实物礼品',
    category_tag: points_cost > 50 ? '案头' : '',
    cover_image: picture(400, 400, sign),
    per_user_limit: points_cost > 100 ? 1 : 0,
  }))
  const adventure = adventures.map((name, index) => ({
    name: `限定奇遇·${name}`,
    points_cost: 15 + index * 9,
    total_supply: index % 2 ? 100 : 0,
    exchanged_count: index * 25,
    description: `${name}，只在这一季开放。`,
    goods_type: 'virtual_gugu',
    goods_type_text: '限定奇遇',
    ref_info: { name },
    per_user_limit: 1,
  }))
  // The remainders spread prices over 10 to 99 and keep the exchanged count below the supply of
  // 200. Index 6 costs 10 + 102 % 90 = 22 points and has 222 % 200 = 22 exchanges.
  const style = limitedStyles(styles).map(({ id, name, part_code }, index) => ({
    name,
    points_cost: 10 + ((index * 17) % 90),
    total_supply: 200,
    exchanged_count: (index * 37) % 200,
    description: '',
    goods_type: 'virtual_style',
    goods_type_text: '限定妆造',
    category_tag: '',
    ref_info: { name, part_code },
    style_id: id,
  }))
  // The first gifts must stay in front, because the seeded mall order refers to the postcards as
  // goods 2.
  const all = [
    ...physical.slice(0, 3),
    ...adventure.slice(0, 2),
    ...style,
    ...adventure.slice(2),
    ...physical.slice(3),
  ]
  return tableOf(all.map((goods, index): GoodsRow => ({ ...goods, id: index + 1 })))
}
