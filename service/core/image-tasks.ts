import { paintPortrait } from '../characters/portraits.ts'
import { drawDraftMap } from '../worlds/answers/drafts.ts'
import type { Call } from './call.ts'
import { addRow } from './rows.ts'
import type { ImageTaskRow } from './tables.ts'

const painters: Record<ImageTaskRow['type'], (call: Call, task: ImageTaskRow) => string> = {
  map: drawDraftMap,
  portrait: paintPortrait,
}

/** The address of the picture, which is there from now on. */
export function finishImage(call: Call, task: ImageTaskRow) {
  task.state = 'done'
  return painters[task.type](call, task)
}

/** `subject_id` is whom or what the picture shows, `words` what comes back when it fails. */
export function beginImageTask(call: Call, type: ImageTaskRow['type'], subject_id: number, words: number) {
  const { store, user } = call
  const { imageTaskPolls: polls, imageTaskFailure } = store
  const row = { user_id: user.id, type, subject_id, words, polls, state: 'running' as const }
  const task = addRow<ImageTaskRow>(store.imageTasks, row)
  if (!polls && !imageTaskFailure) painters[type](call, task)
  return task
}
