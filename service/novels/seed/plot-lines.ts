/*
 * Builds the five plot lines of the first novel and the 45 events on them. Events refer to their
 * line by id and to a chapter by number, and their texts are taken in rotation from one shared
 * list. The line ids are therefore written out by hand, and must match the first argument of the
 * add calls.
 */
import type { PlotLineKind } from '../../../src/api/records/plot-line.ts'
import { tableOf } from '../../core/rows.ts'
import type { PlotEventRow, PlotLineRow } from '../rows.ts'

/**
 * The extra fields are spread last, so they can also replace the defaults, such as the empty
 * color.
 */
const line = (
  id: number,
  line_type: PlotLineKind,
  name: string,
  description: string,
  more: Partial<PlotLineRow> = {},
): PlotLineRow => ({ id, novel_id: 1, line_type, name, description, color: '', ...more })

export const seedPlotLines = () =>
  tableOf([
    line(1, 'main', '归舟', '沈渡回到长夜渡，寻找写信的人。'),
    line(2, 'branch', '七盏灯', '对岸的灯一盏一盏熄灭，每一盏都属于一个名字。'),
    line(3, 'branch', '药铺里的账', '白芷的账本上，有一笔十二年前的旧账。'),
    line(4, 'romance', '半枚玉佩', '沈渡与苏晴各执一半，谁也没有先开口。', { character_1_name: '沈渡' }),
    line(5, 'faction', '市舶司', '官船停在江心，既不靠岸，也不离开。', { faction_name: '长夜市舶司' }),
  ])

const eventTexts: [type: string, title: string, description: string][] = [
  ['milestone', '信到了', '信上的日期是明天，笔迹却是沈渡自己的。'],
  ['normal', '过河三文', '船家认得他，却装作不认得。'],
  ['key_clue', '缺口铜钱', '掉进河里的铜钱，出现在死者手中。'],
  ['foreshadow', '没有影子的孩子', '提灯的孩子站在来路上。'],
  ['advancement', '半张地图', '剩下的半张在谁手里，两个人心里都有数。'],
  ['key_turn', '先拔刀，还是先听完', '顾临舟终于抬起头来。'],
  ['climax', '城门关了', '钟声比平日多出一下。'],
  ['revelation', '旧账', '欠账人的名字被水浸过，只剩一个“沈”字。'],
]

/** The main plot line has enough events for three pages, the others have fewer. */
export function seedPlotEvents() {
  const events: Omit<PlotEventRow, 'id'>[] = []
  const add = (plot_line_id: number, count: number, from: number) => {
    for (let at = 0; at < count; at++) {
      const [event_type, event_title, event_description] =
        eventTexts[(at + plot_line_id) % eventTexts.length]!
      const chapter_num = ((from + at) % 24) + 1
      const isSide = plot_line_id > 1 && at % 2 === 0
      events.push({
        plot_line_id,
        event_type,
        event_title,
        event_description,
        // In the first novel, the id of each chapter equals its number, so the number can be used as id.
        chapter_id: chapter_num,
        chapter_num,
        ...(isSide && { related_chapter_num: chapter_num, related_main_event_title: eventTexts[at % 8]![1] }),
      })
    }
  }
  add(1, 23, 0)
  add(2, 12, 4)
  add(3, 2, 9)
  add(4, 5, 2)
  add(5, 3, 7)
  return tableOf(events.map((event, index): PlotEventRow => ({ ...event, id: index + 1 })))
}
