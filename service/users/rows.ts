import type { User } from '../../src/api/records/user.ts'

export interface UserRow extends User {
  id: number
  username: string
  phone: string
  password: string
  word_count: number
  /** How often the user has changed the username. Only the first change is free. */
  name_changes: number
  /** The user whose invitation code was entered at the registration. */
  invited_by?: number
}

export interface NotificationRow {
  id: number
  user_id: number
  type: string
  target_type: string
  target_id: number
  is_read: 0 | 1
  sender_name: string
  sender_avatar: string
  title: string
  content: string
  created_at: string
  extra_data: { article_id?: number; reply_id?: number; parent_content?: string }
}
