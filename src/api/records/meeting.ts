import type { RelationshipGraph } from './relationship-graph'
import type { Id } from './reply'
import type { MeetingEntry, StoryCastMember } from './world-story'

/**
 * The reply with the quest, which is the plan of a new story or chapter. The service writes the quest after the
 * characters' discussion.
 */
export interface QuestReply<Quest extends object = object> {
  story_quest?: Quest
  relationship_network?: RelationshipGraph
  primary_category?: string
  secondary_category?: string
  word_count_remaining?: number | string
}

export interface MeetingResult extends QuestReply {
  discussion?: MeetingEntry[]
  /** The whole discussion, including what was said before the user continued it. */
  full_discussion?: MeetingEntry[]
  actual_cost?: number | string
}

export interface MeetingTask {
  /**
   * The state of the discussion. For stories, 0 and 1 mean running, 2 finished and 3 failed. For chapters, "success"
   * and "failed" are possible as well.
   */
  status?: number | string
  result?: MeetingResult
  error_msg?: string
}

export interface LatestMeeting extends MeetingTask {
  task_id: Id
  turn?: number
  created_at?: string
  /** The values with which the discussion was started. */
  payload?: {
    gender?: number | string
    appearing_characters?: StoryCastMember[]
    /** Used if `appearing_characters` is missing or empty. */
    characters?: StoryCastMember[]
    attending_characters?: StoryCastMember[]
    user_opinion?: string
  }
}
