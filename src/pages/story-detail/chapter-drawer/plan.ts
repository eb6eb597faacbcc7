import type { Id } from '@/api/records/reply'
import type { StoryChapter, ChapterQuest, TitleSuggestion } from '@/api/records/world-story'
import { isSameId } from '@/api/replies'
import { noMeeting, type MeetingRecord } from '@/components/meeting/useMeeting'
import { commonSteps } from '@/components/world/creation/common-steps'
import type { PendingCreation } from '@/composables/send-once'

export const stepNumbers = { wishes: 1, ...commonSteps, done: 6 }

/** The plan for a new chapter. It is stored on the device until the chapter has been created. */
export interface ChapterPlan {
  /** The number of the open step, as in `stepNumbers`. */
  step: number
  /** `words` is the length that the chapter should have, and `plot` what the user wants to happen in it. */
  form: { words: number; plot: string; title: string }
  /** The ids of the characters that appear in the chapter. */
  appearing: string[]
  /** The ids of the characters that take part in the meeting (the discussion of the new chapter). */
  attending: string[]
  /** The ids of the characters who are invited to a new or continued discussion, until it has a result. */
  invited: string[]
  /** The text in the field where the user can add an opinion to the characters' discussion. */
  opinion: string
  meeting: MeetingRecord
  /**
   * The quest says what the new chapter is about. AI writes it from a discussion of the characters, and `task_id` is
   * the id of this discussion. If the characters start a new discussion, the quest is outdated.
   */
  quest: { task_id: Id; story_quest: ChapterQuest }
  titles: {
    suggestions: TitleSuggestion[]
    /** The titles from all successful requests for suggestions. They are not suggested again. */
    offered: string[]
    /** The index of the suggestion that the user has chosen, or -1. */
    chosen: number
  }
  /** The request that creates the chapter, as long as it has no reply. */
  unanswered: PendingCreation | null
}

export const emptyPlan = (): ChapterPlan => ({
  step: stepNumbers.wishes,
  form: { words: 3000, plot: '', title: '' },
  appearing: [],
  attending: [],
  invited: [],
  opinion: '',
  meeting: noMeeting(),
  quest: { task_id: '', story_quest: {} },
  titles: { suggestions: [], offered: [], chosen: -1 },
  unanswered: null,
})

/** Whether the plan has to be stored. The user may have gone back to the first step after paying for a discussion. */
export const isBegun = ({ step, form, meeting }: ChapterPlan) =>
  step > stepNumbers.wishes || Boolean(form.plot || meeting.task_id)

/**
 * Identifies what the characters discuss in a meeting: length, plot and cast of the chapter. If this has not changed,
 * no new meeting is needed.
 */
export const meetingSubject = ({ form, appearing }: ChapterPlan) =>
  JSON.stringify([form.words, form.plot.trim(), [...appearing].sort()])

export const hasQuest = ({ quest, meeting }: ChapterPlan) =>
  Boolean(quest.story_quest.background) && isSameId(quest.task_id, meeting.task_id)

/**
 * Whether the chapter was created although the reply was lost. Only the author can add chapters, so a new last
 * chapter must be this one.
 */
export const hasBeenCreated = ({ unanswered }: ChapterPlan, lastChapter: StoryChapter | null) =>
  Boolean(lastChapter && unanswered?.known && !unanswered.known.includes(String(lastChapter.id)))
