import type { BookAnalysisRecord, BookAnalysisRow } from '../src/api/records/book-analysis.ts'
import type { ChapterIntel } from '../src/api/records/chapter-intel.ts'
import type {
  LibraryKind,
  LibraryPreset,
  PrivateLibraryItem,
  PublicLibrary,
} from '../src/api/records/library.ts'
import type { PlotLine, PlotLineEvent, LineKind } from '../src/api/records/plot-line.ts'
import type { User } from '../src/api/records/user.ts'
import type { CouponRow } from './coupons.ts'
import type { ImageTaskRow } from './endpoints/image_task.ts'
import type { CheckIn } from './endpoints/sign_in_7day.ts'
import type { RedeemCode } from './endpoints/vip.ts'
import type { MeetingRow } from './meetings.ts'
import type { BankCardRow, ChirpBalance, ChirpRow, PurchaseRow, WithdrawalRow, WordLogRow } from './money.ts'
import type { OrderRow } from './orders.ts'
import type { Quote } from './prices.ts'
import type { Table } from './rows.ts'
import { seedAnalyses } from './seed/analyses.ts'
import { seedArticleComments } from './seed/article-comments.ts'
import { seedArticles } from './seed/articles.ts'
import { seedCalls } from './seed/calls.ts'
import { seedCharacters, seedRelations } from './seed/characters.ts'
import { seedChats, seedOcCharacters, seedVisits, seedWorlds, seedWorldStories } from './seed/co-creation.ts'
import { seedComments } from './seed/comments.ts'
import { seedCoupons } from './seed/coupons.ts'
import { seedBanners, seedDiscoverBanners, seedFeatures, seedHomePins } from './seed/features.ts'
import { seedFollows } from './seed/follows.ts'
import { seedForeshadows } from './seed/foreshadows.ts'
import { seedGenerations } from './seed/generations.ts'
import {
  seedJoinedLibraries,
  seedLibraryBanners,
  seedLibraryItems,
  seedLibraryRatings,
  seedPresets,
  seedPublicLibraries,
  seedUsedLibraries,
} from './seed/libraries.ts'
import { seedMarks } from './seed/marks.ts'
import { seedMemberBanners } from './seed/member-banners.ts'
import {
  seedBankCards,
  seedChirpBalances,
  seedChirpLedger,
  seedPurchases,
  seedWithdrawals,
  seedWordLogs,
} from './seed/money.ts'
import { seedMoments } from './seed/moments.ts'
import { seedNotifications } from './seed/notifications.ts'
import { seedChapters, seedNovels, seedVolumes } from './seed/novels.ts'
import { seedPackages } from './seed/packages.ts'
import { seedPlotEvents, seedPlotLines } from './seed/plot-lines.ts'
import { seedPosts } from './seed/posts.ts'
import { seedResidents } from './seed/residents.ts'
import { seedTemplates } from './seed/templates.ts'
import { seedUsers } from './seed/users.ts'
import { daysAgo } from './times.ts'
import type { Scope } from './versions.ts'
import { seedWorldRelations } from './seed/world-relations.ts'
import type { WorldDraftRow } from './world-drafts.ts'
import { newYouthMode, type YouthMode } from './youth-mode.ts'

export interface UserRow extends User {
  id: number
  username: string
  phone: string
  password: string
  word_count: number
  /** How often the name was changed: the first time is free. */
  name_changes: number
  /** Whose code was given at the registration. */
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

export interface ArticleRow {
  id: number
  title: string
  content: string
  cover_image: string
  /** Its tags, between "#". */
  category: string
  /** The list that it stands in beside the one of all: a key such as "activity", or nothing. */
  section: string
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

/** A comment on an article, or a reply to one. */
export interface ArticleCommentRow {
  id: number
  article_id: number
  /** 0: no reply. */
  parent_id: number
  user_id: number
  content: string
  created_at: string
  like_count: number
  is_pinned: 0 | 1
  /** 0: deleted, and its place is kept for the replies. */
  status: 0 | 1
}

/** What the writing community talks about: a topic, an answer to one, or a request for help. */
export interface PostRow {
  id: number
  kind: 'discussion' | 'help'
  /** 0: the topic itself. */
  answer_id: number
  title: string
  category: string
  excerpt: string
  author: string
  author_id: number
  author_avatar: string
  image_url: string
  created_at: string
  reply_count: number
  answer_count: number
  like_count: number
  favorite_count: number
  help_bounty: number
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

/** The text of a short story, and what it is written from. */
export interface StoryParts {
  content: string
  category: string
  target_words: number
  story_background: string
  main_plot: string
  /** JSON text of a list. */
  protagonists: string
  supportings: string
}

export interface NovelRow extends StoryParts {
  id: number
  user_id: number
  title: string
  author_name: string
  cover_image: string
  is_short: 0 | 1
  gender: string
  idea: string
  outline: string
  template_id: number
  template_data: string
  created_at: string
  background_color?: string
}

/** Somebody in a novel. */
export interface CharacterRow {
  id: number
  novel_id: number
  name: string
  gender: string
  age: string
  identity: string
  personality: string
  biography: string
  type: 'protagonist' | 'supporting'
  exit_chapter: number | null
  /** 1: the last chapter has named this character for the next one. */
  is_required_next_chapter?: 0 | 1
  current_situation?: string
}

/** Who is what to whom. */
export interface RelationRow {
  id: number
  novel_id: number
  from: number
  to: number
  relationship: string
  description: string
  directional: boolean
}

/** The same in a world, or in one of its stories: 0 for the world itself. */
export interface WorldRelationRow extends Omit<RelationRow, 'novel_id'> {
  worldview_id: number
  story_id: number
}

export interface VolumeRow {
  id: number
  novel_id: number
  volume_name: string
}

export interface ChapterRow {
  id: number
  novel_id: number
  chapter_num: number
  chapter_title: string
  content: string
  chapter_outline: string
  word_count: number
  target_words: number
  max_words: number
  /** 0: in no volume. */
  volume_id: number
  /** JSON text, as are the findings of the last save. */
  timeline_ids: string
  final_characters_data: string
  foreshadow_result: string
  plot_line_result: string
}

/** One AI version of a text. */
export interface GenerationRow {
  id: number
  scope: Scope
  generation_no: number
  created_at: string
  status: 'generating' | 'completed' | 'failed'
  content: string
  word_count: number
  /** Only chapters have any. */
  chapter_intel?: ChapterIntel
}

/** A scene or a book that the AI has taken apart. */
export interface AnalysisRow extends Required<BookAnalysisRow & BookAnalysisRecord> {
  id: number
  user_id: number
}

export interface ForeshadowRow {
  id: number
  novel_id: number
  name: string
  content: string
  progress: string
  status: 'ongoing' | 'appeared' | 'resolved'
  appeared_chapter: number
  latest_progress_chapter: number
  chapter_ids: number[]
}

export interface PlotLineRow extends PlotLine {
  id: number
  novel_id: number
  line_type: LineKind
  color: string
}

export interface PlotEventRow extends PlotLineEvent {
  id: number
  plot_line_id: number
  chapter_num: number
}

/** The reading of a novel that was written before there was a timeline. */
export interface UpgradeRow {
  upgrade_status: 'pending' | 'processing' | 'completed' | 'failed'
  upgrade_progress: number
  upgraded_chapter_count: number
  upgrade_error?: string
}

export interface TemplateRow {
  id: number
  /** 0: a template of the system. */
  user_id: number
  is_system: 0 | 1
  name: string
  category: string
  sub_category: string
  description: string
  /** Empty: for every audience. */
  gender: string
  /** JSON text. */
  fields: string
  create_time: string
}

export interface LibraryItemRow extends PrivateLibraryItem {
  id: number
  user_id: number
  kind: LibraryKind
}

export interface PublicLibraryRow extends PublicLibrary {
  id: number
  price: number
  rating_count: number
}

export interface LibraryRatingRow {
  id: number
  library_id: number
  user_id: number
  rating: number
  comment: string
  created_at: string
}

export interface PresetRow extends LibraryPreset {
  id: number
  user_id: number
  description: string
}

/** A priced job of the writing assistant. */
export interface AssistantJobRow {
  key: string
  user_id: number
  /** `chapter:3` or `short:7`. */
  scope: string
  operation: string
  body: Record<string, any>
  reserved: number
  state: 'quote' | 'running' | 'ready'
  /** Looks that still find it running. */
  polls: number
  result?: Record<string, unknown>
  finished_at: string
}

/** Somebody of a user's own, who lives outside any novel. */
export interface OcCharacterRow {
  id: number
  user_id: number
  name: string
  gender: 'male' | 'female' | 'other'
  era: string
  age: number
  biography: string
  portrait_url: string
  portrait_thumb_url: string
  publish_type: 'co_create' | 'private'
  race_code: string
  like_count: number
  heat_score: number
  is_favorite: 0 | 1
}

export interface WorldRow {
  id: number
  user_id: number
  name: string
  description: string
  map_image_cover: string
  /** Seen on the world's own page; the cover is what lists show. */
  map_image_original?: string
  visibility: 'public' | 'private'
  type_name: string
  like_count: number
  heat_score: number
  is_favorite: 0 | 1
}

export interface WorldStoryRow {
  id: number
  user_id: number
  worldview_id: number
  title: string
  description: string
  cover_image: string
  has_published_comic: 0 | 1
  primary_category: string
  secondary_category: string
  /** Whom it is written for: 1 for men, 2 for women. */
  gender: 1 | 2
  /** 0: only its author sees it. */
  privacy_status: 0 | 1
  /** 1: finished. */
  serial_status: 0 | 1
  chapter_count: number
  like_count: number
  heat: number
  is_favorite: 0 | 1
}

/** A character at home in a world. */
export interface ResidentRow {
  id: number
  worldview_id: number
  character_id: number
  role_title: string
  /** As it was when they settled; the character's own biography without it. */
  intro?: string
  faction: string
  /** Words. */
  personality: string
  motivation: string
}

/** A page that a user has looked at. */
export interface VisitRow {
  id: number
  user_id: number
  target_type: 'character' | 'world' | 'story'
  target_id: number
  visited_at: string
}

export interface ChatRow {
  /** Goes by the name of `session_id`. */
  id: number
  user_id: number
  character_id: number
  last_message: string
  last_message_at: string
  is_pinned: 0 | 1
}

/** What a character tells of its day. */
export interface MomentRow {
  id: number
  character_id: number
  content: string
  image_url: string
  thumb_url: string
  created_at: string
  like_count: number
}

/** A comment on what others share, or a reply to one. */
export interface CommentRow {
  id: number
  /** Such as `moment:3`. */
  target: string
  /** 0: no reply. */
  parent_id: number
  /** Whose reply it answers; 0 for an answer to the comment itself. */
  reply_to_user_id: number
  user_id: number
  content: string
  created_at: string
  like_count: number
}

interface Upload {
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

export function createStore() {
  const users = seedUsers() as Table<UserRow>
  const articles = seedArticles() as Table<ArticleRow>
  const articleComments = seedArticleComments(articles) as Table<ArticleCommentRow>
  const marks = seedMarks(articles, articleComments)
  const ocCharacters = seedOcCharacters() as Table<OcCharacterRow>
  const residents = seedResidents() as Table<ResidentRow>
  const moments = seedMoments(ocCharacters) as Table<MomentRow>
  return {
    users,
    follows: seedFollows(users),
    notifications: seedNotifications({ articleComments, users }) as Table<NotificationRow>,
    articles,
    articleComments,
    posts: seedPosts() as Table<PostRow>,
    calls: seedCalls() as Table<CallRow>,
    features: seedFeatures(),
    homePins: seedHomePins(),
    /** Ids of posts. */
    circlePins: [10],
    banners: seedBanners(),
    discoverBanners: seedDiscoverBanners(),
    /** How often a feed of recommendations was begun. */
    recommendTurn: 0,
    /** How often each user has asked for another idea. */
    ideaTurns: {} as Record<string, number>,
    novels: seedNovels() as Table<NovelRow>,
    characters: seedCharacters() as Table<CharacterRow>,
    relations: seedRelations() as Table<RelationRow>,
    volumes: seedVolumes() as Table<VolumeRow>,
    chapters: seedChapters() as Table<ChapterRow>,
    generations: seedGenerations() as Table<GenerationRow>,
    analyses: seedAnalyses() as Table<AnalysisRow>,
    foreshadows: seedForeshadows() as Table<ForeshadowRow>,
    plotLines: seedPlotLines() as Table<PlotLineRow>,
    plotEvents: seedPlotEvents() as Table<PlotEventRow>,
    /** By novel; one that is not named needs none. */
    upgrades: {
      2: { upgrade_status: 'pending', upgrade_progress: 0, upgraded_chapter_count: 0 },
    } as Record<string, UpgradeRow>,
    /** Percent that each look at an upgrade finds it further on. */
    upgradeStep: 25,
    templates: seedTemplates() as Table<TemplateRow>,
    libraryItems: seedLibraryItems() as Table<LibraryItemRow>,
    libraryBanners: seedLibraryBanners(),
    publicLibraries: seedPublicLibraries() as Table<PublicLibraryRow>,
    /** Ids of public libraries, by user. */
    joinedLibraries: seedJoinedLibraries(),
    /** Those with which a user has written something, by user. */
    usedLibraries: seedUsedLibraries(),
    libraryRatings: seedLibraryRatings() as Table<LibraryRatingRow>,
    presets: seedPresets() as Table<PresetRow>,
    ocCharacters,
    moments,
    /** How often the public moments were looked at from the beginning. */
    momentTurn: 0,
    comments: seedComments(moments) as Table<CommentRow>,
    /** What users like, as `user:moment` and `user:comment`. */
    likedMoments: {} as Record<string, boolean>,
    likedComments: {} as Record<string, boolean>,
    worlds: seedWorlds() as Table<WorldRow>,
    worldStories: seedWorldStories() as Table<WorldStoryRow>,
    residents,
    worldRelations: seedWorldRelations(residents) as Table<WorldRelationRow>,
    /** What users like and keep, as `user:world`. */
    likedWorlds: {} as Record<string, boolean>,
    keptWorlds: {} as Record<string, boolean>,
    worldDrafts: {} as Table<WorldDraftRow>,
    imageTasks: {} as Table<ImageTaskRow>,
    /** After how many looks a picture is drawn. */
    imageTaskPolls: 2,
    /** Why none can be drawn at the moment. */
    imageTaskFailure: '',
    meetings: {} as Table<MeetingRow>,
    /** After how many looks a meeting is over. */
    meetingPolls: 2,
    /** Why none can be held at the moment. */
    meetingFailure: '',
    /** Of all drafts: ids are never given twice. */
    continentCount: 0,
    /** How often a name or an introduction of a place was written. */
    placeTurn: 0,
    /** What no text that others may read can hold, and why; of risky words no more is told. */
    refusedWords: { 血祭: '包含血腥暴力内容', 赌坊: '包含赌博内容' } as Record<string, string>,
    riskyWords: ['炸药配方'],
    visits: seedVisits() as Table<VisitRow>,
    chats: seedChats() as Table<ChatRow>,
    /** How users have arranged the hub: its tabs by user, the places of its cards as `user:type`. */
    creationTabs: {} as Record<string, object[]>,
    itemOrders: {} as Record<string, Record<string, number>>,
    /** The works that a user shows first, by user. */
    showcases: {} as Record<string, number[]>,
    /** How often a template was chosen: every time it is another one. */
    templateTurn: 0,
    coupons: seedCoupons() as Table<CouponRow>,
    packages: seedPackages(),
    /** By their numbers. */
    orders: {} as Record<string, OrderRow>,
    redeemCodes: {
      VIP2026: { type: 'vip', amount: 7 },
      WORD2026: { type: 'word', amount: 50_000 },
      CHIRP2026: { type: 'chirp', amount: 100 },
    } as Record<string, RedeemCode>,
    /** By user. */
    checkIns: { 1: { streak: 3, last: daysAgo(1) } } as Record<string, CheckIn>,
    memberBanners: seedMemberBanners(),
    bankCards: seedBankCards() as Table<BankCardRow>,
    withdrawals: seedWithdrawals() as Table<WithdrawalRow>,
    purchases: seedPurchases() as Table<PurchaseRow>,
    wordLogs: seedWordLogs() as Table<WordLogRow>,
    /** By user. */
    chirpBalances: seedChirpBalances() as Record<string, ChirpBalance>,
    chirpLedger: seedChirpLedger() as Table<ChirpRow>,
    /** The identity number of whoever holds a bank card. */
    idCard: '11010119900307001X',
    quotes: {} as Record<string, Quote>,
    assistantJobs: {} as Record<string, AssistantJobRow>,
    /** After how many looks a job of the assistant is done; at 0 it answers at once. */
    assistantPolls: 0,
    /** What users like and keep, as `user:article`. */
    likes: marks.likes,
    favorites: marks.favorites,
    /** The comments that users like, as `user:comment`. */
    commentLikes: marks.commentLikes,
    uploads: {} as Record<string, Upload>,
    endedTokens: {} as Record<string, boolean>,
    /** By user. */
    youthModes: { 1: newYouthMode(), 2: newYouthMode() } as Record<string, YouthMode>,
    /** Whether the app's first start offers youth mode. */
    youthPrompt: true,
    /** The code in every text message, and the phones that were sent one. */
    smsCode: '123456',
    sentCodes: {} as Record<string, boolean>,
    /** Milliseconds between the events of a stream, and the characters of each. */
    stream: { pause: 20, step: 12 },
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
