import { namedCommentActions } from '../../comments/comments.ts'
import type { Endpoint } from '../../core/call.ts'
import { chapterCreation } from './chapter-creation.ts'
import { chapterPage } from './chapter-page.ts'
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
  ...chapterPage,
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
}
