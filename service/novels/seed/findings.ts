import type { ChapterIntel } from '../../../src/api/records/chapter-intel.ts'
import type { People } from '../../core/prose.ts'

/**
 * Returns what AI finds in a chapter: what has changed for the characters, hints at later events (foreshadows), and
 * plot lines. These findings are always the same, apart from the names and the chapter number.
 */
export const findingsOf = ({ hero, friend }: People, chapter: number): ChapterIntel => ({
  character_result: {
    status: 'updated',
    differences: [],
    added_characters: [
      {
        name: '白芷',
        gender: '女',
        age: '二十六岁',
        identity: '镇上唯一的药铺掌柜',
        biography: '三年前来到此地，从不提起自己的来处。',
        situation_cause: '名字出现在那封信上',
        situation_progress: `决定把真相告诉${hero}`,
      },
    ],
    character_status_changes: [
      {
        name: hero,
        situation_cause: '被镇上的人当作陌生人',
        situation_progress: `在第${chapter}章找到了第一条线索`,
      },
    ],
    relationship_changes: [
      {
        character_a: hero,
        relationship: '互相试探',
        character_b: friend,
        directional: false,
        description: '两人都藏起了半张地图。',
      },
    ],
    next_chapter_required: [friend],
    removed_characters: [],
  },
  foreshadow_result: {
    new: [{ name: '没有影子的孩子', content: '提灯的孩子站在来路上，脚下没有影子。' }],
    resolved: [],
    progressed: [{ name: '明日之信', progress: '信纸上多出了一个名字。' }],
    mentioned: ['七盏灯'],
  },
  plot_line_result: {
    progress: [],
    new_lines: [{ name: '药铺旧账', description: '一笔十二年前的欠账牵出白芷的身世。', line_type: 'branch' }],
    user_events: [],
    other_events: [
      {
        plot_line_name: '主线',
        event_title: '第二盏灯熄灭',
        event_description: `${friend}承认自己见过写信的人。`,
      },
    ],
  },
  timeline_result: { chapter, day: `第${chapter}日`, summary: `${hero}与${friend}重逢后的第一次争执。` },
})
