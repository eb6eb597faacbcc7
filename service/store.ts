import type { User } from '../src/api/records/user.ts'
import type { Table } from './rows.ts'
import { seedArticles } from './seed/articles.ts'
import { seedNotifications } from './seed/notifications.ts'
import { seedUsers } from './seed/users.ts'

export interface UserRow extends User {
  id: number
  username: string
  phone: string
  password: string
  word_count: number
  /** How often the name was changed: the first time is free. */
  name_changes: number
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
  extra_data: { article_id?: number; parent_content?: string }
}

export interface ArticleRow {
  id: number
  title: string
  content: string
  cover_image: string
  category: string
  created_at: string
  publish_time: string
  creator_id: number
  creator_name: string
  creator_avatar: string
  comment_count: number
  view_count: number
  like_count: number
  is_top: 0 | 1
}

export interface NovelRow {
  id: number
  user_id: number
}

export interface ChapterRow {
  id: number
  novel_id: number
  word_count: number
}

export interface Upload {
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

export function createStore() {
  return {
    users: seedUsers() as Table<UserRow>,
    notifications: seedNotifications() as Table<NotificationRow>,
    articles: seedArticles() as Table<ArticleRow>,
    novels: {} as Table<NovelRow>,
    chapters: {} as Table<ChapterRow>,
    /** What users like and keep, as `user:article`. */
    likes: {} as Record<string, boolean>,
    favorites: {} as Record<string, boolean>,
    uploads: {} as Record<string, Upload>,
    endedTokens: {} as Record<string, boolean>,
    /** The code in every text message, and the phones that were sent one. */
    smsCode: '123456',
    sentCodes: {} as Record<string, boolean>,
    /** Milliseconds between the events of a stream. */
    stream: { pause: 20 },
    newUserReward: { enabled: 1, reward_type: 'vip_days', vip_days: 7, word_count: 0 } as Record<
      string,
      unknown
    >,
    /** What the update check answers; the package and its digest are real. */
    release: {
      has_update: false,
      update_type: 'wgt',
      latest_version: '1.3.0',
      update_log: '编辑器的打开速度提升100%\n修复若干已知问题',
      md5: undefined as string | undefined,
    },
  }
}

export type Store = ReturnType<typeof createStore>
