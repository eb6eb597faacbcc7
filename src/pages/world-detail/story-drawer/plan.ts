import type { QuestReply } from '@/api/records/meeting'
import type { RelationshipGraph } from '@/api/records/relationship-graph'
import type { StoryCastMember, StoryQuest, TitleSuggestion } from '@/api/records/world-story'
import { parseRecord, recordOrEmpty } from '@/api/replies'
import { commonSteps } from '@/components/world/creation/common-steps'
import { keyOf } from './cast/members'

export const stepOf = { positioning: 1, ...commonSteps, cover: 6 }

export interface StoryCover {
  image: string
  kind: '' | 'ai' | 'system'
  /** The one that it was made for. */
  title: string
}

/** What a story is going to be, as far as its author has come. It is kept on the device until the story exists. */
export interface StoryPlan {
  form: {
    /** Written for men (1) or for women (2). */
    gender: 1 | 2
    title: string
  }
  /** In the order in which they were chosen. */
  cast: StoryCastMember[]
  /** Those who take part in the meeting. */
  attendants: StoryCastMember[]
  /** The last meeting that its author has seen, and the `castKey` with which it was held. */
  met: { task_id: string; cast: string }
  /** What its author is about to say in the meeting. */
  opinion: string
  /** The meeting that was last gone on with, and the `castKey` of that time. */
  continued: { task_id: string; cast: string }
  quest: {
    /** The meeting that it was written from: another one makes it void. */
    task_id: string
    story_quest: StoryQuest
    relationship_network: RelationshipGraph | null
    primary_category: string
    secondary_category: string
  }
  titles: {
    suggestions: TitleSuggestion[]
    /** Every one that was ever suggested. */
    previous: string[]
    /** The place of the suggestion that was taken, or -1. */
    chosen: number
  }
  cover: StoryCover
  /** Those that were paid for, and gave way to another one. */
  paidCovers: StoryCover[]
}

export const noQuest = (): StoryPlan['quest'] => ({
  task_id: '',
  story_quest: {},
  relationship_network: null,
  primary_category: '',
  secondary_category: '',
})

/** What the service has written from a meeting. */
export const questIn = (task_id: unknown, data: QuestReply): StoryPlan['quest'] => ({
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
  continued: { task_id: '', cast: '' },
  quest: noQuest(),
  titles: { suggestions: [], previous: [], chosen: -1 },
  cover: { image: '', kind: '', title: '' },
  paidCovers: [],
})

/** Two plans with the same key need no second meeting. */
export const castKey = ({ form, cast }: StoryPlan) =>
  JSON.stringify([form.gender, cast.map((member) => [keyOf(member), member.role_type]).sort()])

/** Those who were chosen come first. */
export const everybodyIn = ({ cast, attendants }: StoryPlan) => [...cast, ...attendants]

/** Who keeps the author company while the AI works. */
export const speakersOf = ({ attendants, cast }: StoryPlan) => (attendants.length ? attendants : cast)

export const isBegun = ({ cast, titles, cover, form }: StoryPlan) =>
  Boolean(cast.length || titles.suggestions.length || cover.image || form.title)
