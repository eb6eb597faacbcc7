import type { Endpoint } from '../call.ts'
import { countWords } from '../chapters.ts'
import { namedCommentActions } from '../comments.ts'
import { meetings } from '../meetings.ts'
import { composeProse } from '../seed/prose.ts'
import { storyCreation } from '../story-creation.ts'
import { storyCast } from '../story-cast.ts'
import { streamReply, thinking, written } from '../streams.ts'
import { worldDrafts } from '../world-drafts.ts'
import { worldPage } from '../world-page.ts'
import { worldRelations } from '../world-relations.ts'
import { worldResidents } from '../world-residents.ts'
import { worldTexts } from '../world-texts.ts'

export const worldview: Endpoint = {
  ...meetings,
  ...storyCast,
  ...worldDrafts,
  ...worldPage,
  ...worldRelations,
  ...worldResidents,
  ...worldTexts,
  ...namedCommentActions('worldview'),
  ...namedCommentActions('story'),
  ...storyCreation,

  generate_chapter_content_stream: (call) => {
    const text = composeProse(2000, Number(call.body.chapter_id) || 1, { hero: '阿翎', friend: '守塔人' })
    return streamReply(call, [
      { type: 'status', message: '角色们正在入场...' },
      thinking(call),
      { type: 'intelligence', intelligence: { scene: '旧塔之下', mood: '戒备' } },
      ...[...written(text)].map(({ content }, index) => ({
        type: 'content',
        content,
        word_count: (index + 1) * 12,
      })),
      {
        type: 'done',
        formatted_content: text,
        final_word_cost: 0,
        actual_word_count: countWords(text),
      },
    ])
  },
}
