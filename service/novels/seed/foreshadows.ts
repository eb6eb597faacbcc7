import { tableOf } from '../../core/rows.ts'
import type { ForeshadowRow } from '../rows.ts'

const item = (
  id: number,
  name: string,
  content: string,
  status: ForeshadowRow['status'],
  chapters: number[],
  progress = '',
): ForeshadowRow => ({
  id,
  novel_id: 1,
  name,
  content,
  progress,
  status,
  appeared_chapter: chapters[0] ?? 0,
  latest_progress_chapter: progress ? chapters.at(-1)! : 0,
  // In the first novel, the id of each chapter equals its number, so the numbers can be used as ids.
  chapter_ids: chapters,
})

export const seedForeshadows = () =>
  tableOf([
    item(
      1,
      '明日之信',
      '信上的落款日期总是明天，笔迹却是主角自己的。',
      'ongoing',
      [1, 2, 9],
      '信纸上多出了第四个名字。',
    ),
    item(2, '缺口铜钱', '付给船家的铜钱掉进河里，却出现在死者手中。', 'ongoing', [1, 3]),
    item(3, '七盏灯', '对岸原有七盏灯，如今只剩一盏。', 'appeared', [1]),
    item(4, '断牙', '顾临舟笑之前总要先抿嘴。', 'resolved', [1, 12], '第十二章揭开：那颗牙是替沈渡挨的。'),
    item(5, '槐树红布', '井边槐树上的红布条数目，与失踪的人数相同。', 'ongoing', [3]),
  ])
