import { paintPortrait } from '../characters/portraits.ts'
import { drawDraftMap } from '../worlds/answers/drafts.ts'
import type { Call } from './call.ts'
import { addRow } from './rows.ts'
import type { ImageTaskRow } from './tables.ts'

const painters: Record<ImageTaskRow['type'], (call: Call, task: ImageTaskRow) => string> = {
  map: drawDraftMap,
  portrait: paintPortrait,
}

/** Draws the picture of a task and returns the picture's path. */
export function finishImage(call: Call, task: ImageTaskRow) {
  task.state = 'done'
  return painters[task.type](call, task)
}

/**
 * Starts to draw a picture. `subject_id` is the world or character in it, `credits` the price, which is refunded if
 * the drawing fails.
 */
export function beginImageTask(call: Call, type: ImageTaskRow['type'], subject_id: number, credits: number) {
  const { store, user } = call
  const { imageTaskPolls: polls, imageTaskFailure } = store
  const row = { user_id: user.id, type, subject_id, credits, polls, state: 'running' as const }
  const task = addRow<ImageTaskRow>(store.imageTasks, row)
  // With `imageTaskPolls` set to 0, the picture is drawn at once, even if the app never asks for it.
  if (!polls && !imageTaskFailure) painters[type](call, task)
  return task
}
