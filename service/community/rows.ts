/** What stands in the writing community: a topic, a request for help, or a manuscript that readers judge. */
export interface PostRow {
  id: number
  kind: 'discussion' | 'help' | 'manuscript'
  title: string
  category: string
  /** Its first paragraph is the excerpt. */
  body: string
  author_id: number
  created_at: string
  /** Paths. */
  pictures: string[]
  /** The answer by which the feeds show this topic; 0: they show the topic itself. */
  answer_id: number
  /** Answers to a topic or a request, comments on a manuscript. */
  reply_count: number
  like_count: number
  favorite_count: number
  help?: HelpTerms
  judged?: Judgement
}

export type HelpState = 'open' | 'selection' | 'review' | 'proposed' | 'disputed' | 'paid' | 'closed'

export interface HelpTerms {
  state: HelpState
  /** 啾币 that are frozen for the best answer. */
  gross: number
  fee_bps: number
  /** Moments in Beijing. */
  response_deadline: string
  challenge_deadline: string
  decision_note: string
  /** The answer that is to be the best one, or is; 0: none. */
  proposed_reply: number
  /** No answer is good enough: the bounty goes back. */
  is_refund: boolean
}

/** How a manuscript fares, by side: 1 praises it, -1 wants it written anew. */
export interface Judgement {
  editor_note: string
  votes: Record<string, number>
  gift_points: Record<string, number>
}

/** An answer, or a comment on anything. */
export interface ReplyRow {
  id: number
  post_id: number
  /** The answer to a topic below which this comment stands; 0 for all others. */
  answer_id: number
  /** What this is a reply to; 0: the post. */
  parent_id: number
  user_id: number
  body: string
  created_at: string
  pictures: string[]
  reply_count: number
  like_count: number
  favorite_count: number
}

/** That somebody likes, keeps or has judged a post or an answer to a topic. */
export interface MarkRow {
  id: number
  user_id: number
  post_id: number
  answer_id: number
  reaction: 'like' | 'favorite' | 'vote'
  /** Of a vote; 0 for all others. */
  side: number
  created_at: string
}

export type Scope = 'publish' | 'comment'

/** Why somebody may not do it for a while. */
export interface Restriction {
  reason: string
  /** A moment in Beijing; empty: for good. */
  expires_at: string
}

export interface ReportRow {
  id: number
  user_id: number
  post_id: number
  /** 0: the post itself. */
  reply_id: number
  text: string
}

/** A call for submissions. */
export interface CallRow {
  id: number
  title: string
  platform: string
  category: string
  summary: string
  sponsor: string
  /** A day in Beijing, with or without a time. */
  deadline: string
  target_url: string
  archived: boolean
  /** Above 0: at the top of the home feed. */
  pin_priority: number
}
