/** A post in the writing community: a topic, a request for help, or a manuscript that readers judge. */
export interface PostRow {
  id: number
  kind: 'discussion' | 'help' | 'manuscript'
  title: string
  category: string
  /** The first paragraph also serves as the excerpt in lists. */
  body: string
  author_id: number
  created_at: string
  /** Paths of the pictures on the service. */
  pictures: string[]
  /** The answer that the feeds show in place of the topic's own text; 0 if they show the topic itself. */
  answer_id: number
  /** The number of answers to a topic or a request for help, or of comments on a manuscript. */
  reply_count: number
  like_count: number
  favorite_count: number
  help?: HelpTerms
  judged?: Judgement
}

export type HelpState = 'open' | 'selection' | 'review' | 'proposed' | 'disputed' | 'paid' | 'closed'

export interface HelpTerms {
  state: HelpState
  /** The bounty in 啾币 (coins for gifts and bounties). The coins are frozen until they are paid or returned. */
  gross: number
  fee_bps: number
  /** When the time for answers ends, in Beijing time. */
  response_deadline: string
  /** Until when objections to the choice of the best answer are accepted, in Beijing time. */
  challenge_deadline: string
  decision_note: string
  /** The answer that was chosen as the best one; 0 if there is none. */
  proposed_reply: number
  /** Whether the bounty will be returned, because no answer is good enough. */
  is_refund: boolean
}

/**
 * How readers judge a manuscript. In `votes` and `gift_points`, the key 1 stands for praise, and -1 for asking for a
 * rewrite.
 */
export interface Judgement {
  editor_note: string
  votes: Record<string, number>
  gift_points: Record<string, number>
}

/** An answer to a topic or a request for help, or a comment. */
export interface ReplyRow {
  id: number
  post_id: number
  /** If this is a comment on an answer to a topic, the id of that answer; otherwise 0. */
  answer_id: number
  /** The reply to which this one responds; 0 if it responds to the post. */
  parent_id: number
  user_id: number
  body: string
  created_at: string
  pictures: string[]
  reply_count: number
  like_count: number
  favorite_count: number
}

/** A like, favourite or vote of a user, on a post or on an answer to a topic. */
export interface MarkRow {
  id: number
  user_id: number
  post_id: number
  answer_id: number
  reaction: 'like' | 'favorite' | 'vote'
  /** For a vote, 1 is praise and -1 asks for a rewrite. For likes and favourites, it is 0. */
  side: number
  created_at: string
}

export type Scope = 'publish' | 'comment'

/** Why, and until when, a user may not publish or comment. */
export interface Restriction {
  reason: string
  /** Beijing time. Empty if the restriction never ends. */
  expires_at: string
}

export interface ReportRow {
  id: number
  user_id: number
  post_id: number
  /** The reported reply; 0 if the post itself was reported. */
  reply_id: number
  text: string
}

/** A call for submissions by a magazine or platform. */
export interface CallRow {
  id: number
  title: string
  platform: string
  category: string
  summary: string
  sponsor: string
  /** A day in Beijing time, sometimes with the hour. Empty if there is no deadline. */
  deadline: string
  target_url: string
  archived: boolean
  /** Above 0 if this call for submissions is pinned to the top of the home feed. */
  pin_priority: number
}
