import type { RelationshipGraph } from './relationship-graph'
import type { Id } from './reply'
import type { MeetingEntry, StoryCastMember } from './world-story'

/** What a story or a chapter is going to be about. */
export interface QuestReply<Quest extends object = object> {
  story_quest?: Quest
  relationship_network?: RelationshipGraph
  primary_category?: string
  secondary_category?: string
  word_count_remaining?: number | string
}

export interface MeetingResult extends QuestReply {
  discussion?: MeetingEntry[]
  /** With what was said before it was continued. */
  full_discussion?: MeetingEntry[]
  actual_cost?: number | string
}

export interface MeetingTask {
  /** Of a story 0 and 1 for running, 2 done, 3 failed; of a chapter also "success" and "failed". */
  status?: number | string
  result?: MeetingResult
  error_msg?: string
}

export interface LatestMeeting extends MeetingTask {
  task_id: Id
  turn?: number
  created_at?: string
  /** What it was begun with. */
  payload?: {
    gender?: number | string
    appearing_characters?: StoryCastMember[]
    /** In place of them. */
    characters?: StoryCastMember[]
    attending_characters?: StoryCastMember[]
    user_opinion?: string
  }
}
