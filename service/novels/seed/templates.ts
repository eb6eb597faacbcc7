/*
 * Builds eight system templates and three that belong to user 1. Ids come from the position in the
 * joined list, system templates first, and the seeded works refer to them by these numbers. New
 * system templates therefore belong at the end of their list, though even that moves the ids of
 * the user's own templates.
 */
import { tableOf } from '../../core/rows.ts'
import { daysAgo } from '../../core/times.ts'
import type { TemplateRow } from '../rows.ts'

/**
 * The position of a name decides its input. Of five names, the first two are required, the first
 * three are single-line text, and the last two are text areas. The result is a JSON string, which
 * chooseTemplate parses again.
 */
const fieldsOf = (names: string[]) =>
  JSON.stringify(
    names.map((field, index) => ({ field, type: index > 2 ? 'textarea' : 'text', required: index < 2 })),
  )

/**
 * An empty gender means that the template fits everyone, as chooseTemplate lets such rows pass for
 * any gender.
 */
const template = (
  name: string,
  category: string,
  sub_category: string,
  description: string,
  fields: string[],
  gender = '',
): Omit<TemplateRow, 'id' | 'user_id' | 'is_system' | 'create_time'> => ({
  name,
  category,
  sub_category,
  description,
  gender,
  fields: fieldsOf(fields),
})

const systemTemplates = [
  template('旧案迷踪', '悬疑', '民国探案', '一桩旧案牵出一座小镇的秘密，线索层层递进。', [
    '主角姓名',
    '主角身份',
    '旧案起因',
    '核心谜题',
    '故事基调',
  ]),
  template(
    '凡人问道',
    '玄幻',
    '东方仙侠',
    '从无名小卒到一方宗师，重规则、重代价的修行体系。',
    ['主角姓名', '金手指', '修行体系', '最大对手', '世界格局'],
    'male',
  ),
  template('群星拾荒', '科幻', '星际冒险', '破旧飞船、古怪船员与一张不完整的星图。', [
    '主角姓名',
    '飞船名称',
    '目标星域',
    '隐藏危机',
    '团队成员',
  ]),
  template(
    '小城慢热',
    '都市',
    '现代言情',
    '两个不善言辞的人，在一座慢下来的小城里彼此靠近。',
    ['女主姓名', '男主姓名', '相遇方式', '情感障碍', '小城风貌'],
    'female',
  ),
  template(
    '锦绣权谋',
    '古言',
    '宫闱朝堂',
    '以书信与棋局为线，写人在权力中的取舍。',
    ['女主姓名', '男主姓名', '家世背景', '朝堂局势', '关键信物'],
    'female',
  ),
  template('一夜故事', '短篇', '现实', '一个夜晚，两个人，一件必须说出口的事。', [
    '主角姓名',
    '发生地点',
    '未说的话',
  ]),
  template('种田基建', '历史', '架空历史', '从一亩薄田开始，把日子过成一座城。', [
    '主角姓名',
    '开局困境',
    '第一桶金',
    '时代背景',
  ]),
  template('无限回廊', '玄幻', '无限流', '每一扇门后都有自己的规则，活下来的人才有资格提问。', [
    '主角姓名',
    '初始副本',
    '规则漏洞',
    '同伴',
  ]),
]

const ownTemplates = [
  template('我的悬疑骨架', '悬疑', '自用', '三幕、七个钩子，每章末尾留一个问题。', [
    '主角姓名',
    '第一具尸体',
    '真凶动机',
  ]),
  template('温柔日常', '都市', '自用', '写一餐饭、一场雨和一次和解。', ['主角姓名', '今日菜单', '心结']),
  template('副本速写', '玄幻', '自用', '先写规则，再写破绽。', ['副本名称', '明规则', '暗规则']),
]

/**
 * System rows get user_id 0. Ages fall by 7 days per row, from 90 days for the first to 20 for the
 * eleventh. A fourteenth row would get -1, a date in the future.
 */
export const seedTemplates = () =>
  tableOf(
    [
      ...systemTemplates.map((row) => ({ ...row, is_system: 1 as const, user_id: 0 })),
      ...ownTemplates.map((row) => ({ ...row, is_system: 0 as const, user_id: 1 })),
    ].map((row, index): TemplateRow => ({ ...row, id: index + 1, create_time: daysAgo(90 - 7 * index) })),
  )
