import type { Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import { signingOf } from '../signing/signings.ts'
import type { ComicProjectRow } from './rows.ts'

const reviewTimeMs = 30_000

/**
 * Sends a comic to review. From then on the comic cannot be changed, not even after it is published. The same is true
 * for the text of its chapter if the chapter belongs to a story of a world.
 */
export function submitForReview({ worldChapters }: Store, project: ComicProjectRow) {
  Object.assign(project, {
    is_locked: 1,
    publish_status: 'pending_audit',
    review_ends: timeText(Date.now() + reviewTimeMs),
  })
  const chapter = project.source === 'worldview' && worldChapters[project.chapter_id]
  if (chapter && chapter.status === 'draft') chapter.audit_status = 'pending'
}

/**
 * Publishes the comic, its chapter and its story. From then on, the author can apply for a contract with the platform
 * (`sign_eligible`).
 */
function publish(store: Store, project: ComicProjectRow) {
  project.publish_status = 'published'
  const chapter = project.source === 'worldview' && store.worldChapters[project.chapter_id]
  if (!chapter) return
  Object.assign(chapter, { audit_status: 'approved', status: 'published', has_published_comic: true })
  const story = store.worldStories[chapter.story_id]
  Object.assign(story, { has_published_comic: 1, privacy_status: 1 })
  signingOf({ store, user: store.users[story.user_id] }).sign_eligible = true
}

/** Publishes all comics whose review time is over. Runs before each call of the service's API. */
export function passReviews(store: Store) {
  const now = timeText()
  const hasPassed = ({ publish_status, review_ends }: ComicProjectRow) =>
    publish_status === 'pending_audit' && review_ends && review_ends <= now
  for (const project of rowsOf(store.comicProjects).filter(hasPassed)) publish(store, project)
}
