import type { WorldChapterIntel } from '../../../src/api/records/world-story.ts'

interface Member {
  character_id: number
  name: string
}

/**
 * Returns what AI finds in the text of a chapter: the progress of the plot, changed relations, and new memories of
 * the characters. The app itself adds the portraits of these characters.
 */
export function chapterFindings(cast: Member[], chapter_no: number): WorldChapterIntel {
  const [hero, friend = hero, other = friend] = cast
  const between = (from: Member, to: Member) => ({
    from_character_id: from.character_id,
    from_name: from.name,
    to_character_id: to.character_id,
    to_name: to.name,
  })
  return {
    timeline_development: `北岸少了一盏灯。${hero.name}与${friend.name}在灯册里找到一行新添的小字，连夜过江，确认有人在用灯火记账。`,
    objective_completion: [
      {
        objective: '找到灯册的下落',
        description: `灯册一直压在渡口的灯座下，${friend.name}认出了笔迹。`,
        completed: true,
      },
      { objective: '查明是谁在借灯', description: '对岸有人举灯回应，身份仍不清楚。', completed: false },
    ],
    relationship_changes: [
      {
        ...between(hero, friend),
        type: 'new',
        relationship: '共守秘密',
        description: '两个人都没有把铜钱的事告诉驿丞。',
      },
      { ...between(friend, other), type: 'update', relationship: '从提防到试探' },
      ...(chapter_no % 2 ? [{ ...between(hero, other), type: 'remove', relationship: '渡口的旧约' }] : []),
    ],
    character_new_memories: [
      {
        ...hero,
        memory_type: 'key',
        content: '桥上灯笼的“归”字是自己写的，却想不起当时还有谁在场。',
      },
      { ...friend, memory_type: 'normal', content: '听雨楼靠窗的位子，坐下去就会被对岸看见。' },
    ],
  }
}
