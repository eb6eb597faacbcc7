import type { Id } from '@/api/records/reply'
import type { StoryChapter, ChapterQuest, TitleSuggestion } from '@/api/records/world-story'
import { isSameId } from '@/api/replies'
import { noMeeting, type MeetingRecord } from '@/components/meeting/useMeeting'
import { commonSteps } from '@/components/world/creation/common-steps'
import type { PendingCreation } from '@/composables/send-once'

export const stepOf = { wishes: 1, ...commonSteps, done: 6 }

/** What a chapter is going to be, as far as its author has come. It is kept on the device until the chapter exists. */
export interface ChapterPlan {
  /** One of `stepOf`. */
  step: number
  form: { words: number; plot: string; title: string }
  /** Ids of those who appear. */
  appearing: string[]
  /** Of those who take part in the meeting. */
  attending: string[]
  /** What its author is about to say in the meeting. */
  opinion: string
  meeting: MeetingRecord
  /** `task_id` is the meeting that it was written from: another one makes it void. */
  quest: { task_id: Id; story_quest: ChapterQuest }
  titles: {
    suggestions: TitleSuggestion[]
    /** Every one that the service was ever paid for. */
    offered: string[]
    /** The place of the suggestion that was taken, or -1. */
    chosen: number
  }
  /** The chapter was sent, and nobody has said what came of it. */
  unanswered: PendingCreation | null
}

export const emptyPlan = (): ChapterPlan => ({
  step: stepOf.wishes,
  form: { words: 3000, plot: '', title: '' },
  appearing: [],
  attending: [],
  opinion: '',
  meeting: noMeeting(),
  quest: { task_id: '', story_quest: {} },
  titles: { suggestions: [], offered: [], chosen: -1 },
  unanswered: null,
})

export const isBegun = ({ step, form }: ChapterPlan) => step > stepOf.wishes || Boolean(form.plot)

/** Two plans with the same subject need no second meeting. */
export const subjectOf = ({ form, appearing }: ChapterPlan) =>
  JSON.stringify([form.words, form.plot.trim(), [...appearing].sort()])

export const hasQuest = ({ quest, meeting }: ChapterPlan) =>
  Boolean(quest.story_quest.background) && isSameId(quest.task_id, meeting.task_id)

/** Nobody else adds chapters: one that came after it was sent is this one. */
export const isThere = ({ unanswered }: ChapterPlan, last: StoryChapter | null) =>
  Boolean(last && unanswered?.known && !unanswered.known.includes(String(last.id)))
