import type { Id } from '@/api/records/reply'
import type { PostPresentation, WritingPost, PostReaction, PostComment } from '../../records'

export interface DiscussionTopic extends WritingPost {
  answer_count?: number
}

export interface DiscussionAnswer {
  answer_id: Id
  author?: string
  author_id?: Id
  author_avatar?: string
  created_at?: string
  layout?: PostPresentation
  like_count?: number
  favorite_count?: number
  /** The number of comments on the answer. */
  reply_count?: number

  /** The service sends the next two fields only in the list of answers. */
  excerpt?: string
  image_url?: string

  /** The service sends the fields from here on only when the user opens the answer. */
  body?: string
  reactions?: PostReaction[]
  replies?: PostComment[]
}

export interface TopicWithAnswers {
  topic: DiscussionTopic
  items: DiscussionAnswer[]
  next_cursor?: string
}

export interface AnswerDetails {
  topic: DiscussionTopic
  answer: DiscussionAnswer
  /** The ids of the neighbouring answers; 0 if there is none. */
  next_answer_id?: Id
  previous_answer_id?: Id
}
