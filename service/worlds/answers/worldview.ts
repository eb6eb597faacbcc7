import { namedCommentActions } from '../../comments/comments.ts'
import type { Endpoint } from '../../core/call.ts'
import { composeProse } from '../../core/prose.ts'
import { streamReply, thinking, written } from '../../core/streams.ts'
import { countWords } from '../../core/words.ts'
import { chapterCreation } from './chapter-creation.ts'
import { worldDrafts } from './drafts.ts'
import { meetings } from './meetings.ts'
import { worldPage } from './page.ts'
import { worldRelations } from './relations.ts'
import { worldResidents } from './residents.ts'
import { storyCast } from './story-cast.ts'
import { storyCreation } from './story-creation.ts'
import { worldStories } from './stories.ts'
import { worldTexts } from './texts.ts'

export const worldview: Endpoint = {
  ...chapterCreation,
  ...meetings,
  ...storyCast,
  ...worldDrafts,
  ...worldPage,
  ...worldRelations,
  ...worldResidents,
  ...worldStories,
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
