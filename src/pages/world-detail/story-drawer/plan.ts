import type { QuestReply } from '@/api/records/meeting'
import type { RelationshipGraph } from '@/api/records/relationship-graph'
import type { StoryCastMember, StoryQuest, TitleSuggestion } from '@/api/records/world-story'
import { parseRecord, recordOrEmpty } from '@/api/replies'
import { commonSteps } from '@/components/world/creation/common-steps'
import { keyOf } from './cast/members'

export const stepNumbers = { audience: 1, ...commonSteps, cover: 6 }

export interface StoryCover {
  image: string
  kind: '' | 'ai' | 'system'
  /** The title of the story when this cover was generated, or last chosen again from `paidCovers`. */
  title: string
}

/**
 * Everything that the user has chosen or generated for the new story. It is stored on the device until the story is
 * created.
 */
export interface StoryPlan {
  form: {
    /** The readers for whom the story is written: men (1) or women (2). */
    gender: 1 | 2
    title: string
  }
  /** All characters of the story, in the order in which the user has chosen them. */
  cast: StoryCastMember[]
  /** The members of the cast who take part in the meeting (the discussion of the new story). */
  attendants: StoryCastMember[]
  /**
   * The last discussion of the characters. `cast` stores the story's characters and readers at that time (see
   * `meetingSubject`). If they have changed since, a new discussion is needed.
   */
  met: { task_id: string; cast: string }
  /** The text in the field where the user can add an opinion to the characters' discussion. */
  opinion: string
  /**
   * The discussion that the user has last continued, or replaced by a new one, and who took part in it. If the next
   * discussion fails, the app shows this one again. `cast` has the same meaning as in `met`.
   */
  continued: { task_id: string; cast: string; attendants: StoryCastMember[] }
  quest: {
    /**
     * The id of the discussion from which AI has written the quest (what the story is about). If the characters
     * discuss the story again, a new quest is needed.
     */
    task_id: string
    story_quest: StoryQuest
    relationship_network: RelationshipGraph | null
    primary_category: string
    secondary_category: string
  }
  titles: {
    suggestions: TitleSuggestion[]
    /** All titles suggested so far. They are sent with the next request, so that the service suggests others. */
    previous: string[]
    /** The index of the suggestion that the user has chosen, or -1 if there is none. */
    chosen: number
  }
  cover: StoryCover
  /** Paid covers that were replaced by another one. The user can choose them again. */
  paidCovers: StoryCover[]
}

export const noQuest = (): StoryPlan['quest'] => ({
  task_id: '',
  story_quest: {},
  relationship_network: null,
  primary_category: '',
  secondary_category: '',
})

/** Reads the quest from a reply in which any field may be missing. */
export const parseQuest = (task_id: unknown, data: QuestReply): StoryPlan['quest'] => ({
  task_id: String(task_id),
  story_quest: recordOrEmpty(data.story_quest),
  relationship_network: parseRecord(data.relationship_network) ?? null,
  primary_category: data.primary_category || '',
  secondary_category: data.secondary_category || '',
})

export const emptyPlan = (): StoryPlan => ({
  form: { gender: 1, title: '' },
  cast: [],
  attendants: [],
  met: { task_id: '', cast: '' },
  opinion: '',
  continued: { task_id: '', cast: '', attendants: [] },
  quest: noQuest(),
  titles: { suggestions: [], previous: [], chosen: -1 },
  cover: { image: '', kind: '', title: '' },
  paidCovers: [],
})

/**
 * Returns a key that changes with the story's characters, their roles, and its readers (men or women). The
 * characters' discussion is based on these choices, so a new discussion is needed when the key has changed.
 */
export const meetingSubject = ({ form, cast }: StoryPlan) =>
  JSON.stringify([form.gender, cast.map((member) => [keyOf(member), member.role_type]).sort()])

/**
 * All characters whose portraits the app looks up by name. If two have the same name, the first one is used.
 * `attendants` (the characters who discuss the story) come last, because some of them may no longer belong to the
 * story.
 */
export const allMembers = ({ cast, attendants }: StoryPlan) => [...cast, ...attendants]

/** The characters whose portraits are shown while the AI is working. */
export const speakersOf = ({ attendants, cast }: StoryPlan) => (attendants.length ? attendants : cast)

/**
 * Whether there is anything to store. `continued` counts, too: without its id, the discussion before a failed one could
 * not be found after a restart.
 */
export const isBegun = ({ cast, continued, titles, cover, form }: StoryPlan) =>
  Boolean(cast.length || continued.task_id || titles.suggestions.length || cover.image || form.title)
