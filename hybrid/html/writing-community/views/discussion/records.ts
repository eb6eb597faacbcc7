import type { Id } from '@/api/records/reply'
import type { PostLayout, WritingPost, WritingReaction, WritingReply } from '../../records'

export interface DiscussionTopic extends WritingPost {
  answer_count?: number
}

export interface DiscussionAnswer {
  answer_id: Id
  author?: string
  author_id?: Id
  author_avatar?: string
  created_at?: string
  layout?: PostLayout
  like_count?: number
  favorite_count?: number
  reply_count?: number

  /** In the list of a topic. */
  excerpt?: string
  image_url?: string

  /** Once it is opened. */
  body?: string
  reactions?: WritingReaction[]
  replies?: WritingReply[]
}

export interface TopicPage {
  topic: DiscussionTopic
  items: DiscussionAnswer[]
  next_cursor?: string
}

export interface AnswerPage {
  topic: DiscussionTopic
  answer: DiscussionAnswer
  /** 0 when there is none. */
  next_answer_id?: Id
  previous_answer_id?: Id
}
