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

  /** The next two fields are only sent with the list of answers. */
  excerpt?: string
  image_url?: string

  /** The fields from here on are only sent with an opened answer. */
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
  /** The ids of the neighbouring answers; 0 if there is none. */
  next_answer_id?: Id
  previous_answer_id?: Id
}
