import {
  get,
  paidWorldForm,
  post,
  postWorldForm,
  quiet,
  record,
  retry,
  seconds,
  values,
} from '../call-builders'
import { comments } from '../comment-calls'
import type { GenerationHistoryItem } from '../records/generation'
import type { LatestMeeting, MeetingTask, QuestReply } from '../records/meeting'
import type { Id, PageLimitQuery, ListPage, ToggleReply } from '../records/reply'
import type { StoryDetail, StoryMember } from '../records/world'
import type {
  ChapterQuest,
  StoryChapter,
  StoryCharacter,
  StoryQuest,
  StorySource,
  SuggestedTitles,
  WorldChapter,
  WorldChapterIntel,
} from '../records/world-story'

interface OfStory {
  story_id: Id
}
interface OfChapter {
  chapter_id: Id
}
interface OfTask {
  task_id: Id
}

/** Lists of ids are JSON texts in all that is sent as a form. */
interface Meeting {
  worldview_id: Id
  appearing_character_ids: string
  attending_character_ids: string
  /** The one that goes on. */
  parent_task_id?: Id
  user_opinion?: string
}

interface StoryMeeting extends Meeting, MainCharacters {
  /** Whom it is written for: 1 for men, 2 for women. */
  gender: number
  seed: number
}

interface ChapterMeeting extends Meeting, OfStory {
  target_word_count: number
}

interface MainCharacters {
  main_character_ids: string
  main_character_id: Id
}

interface StoryQuestOrder extends OfTask, MainCharacters {
  worldview_id: Id
  gender: number
}

interface ChapterQuestOrder extends OfTask, OfStory {
  worldview_id: Id
  target_word_count: number
  gender: number
  main_character_ids: Id[]
}

interface TitleOrder extends MainCharacters {
  worldview_id: Id
  gender: number
  /** Left out, those of a story are wanted. */
  title_type?: 'chapter'
  character_ids: string
  /** JSON texts, also the next one. */
  story_quest: string
  previous_titles?: string
}

interface CoverOrder {
  worldview_id: Id
  title: string
  author_name: string
  cover_type: 'ai' | 'system'
  category: string
  gender: number
  /** JSON text. */
  objectives: string
  /** The address of a face. */
  reference_image?: string
}

interface NewStory extends MainCharacters {
  worldview_id: Id
  title: string
  description: string
  tag: string
  gender: number
  pen_name: string
  cover_image: string
  cover_type: string
  primary_category: string
  secondary_category: string
  privacy_status: string
  word_cost: number
  discussion_json: string
  objectives_json: string
  /** Empty without any. */
  relationship_network_json: string
  character_ids: string
}

interface NewChapter extends OfTask, OfStory {
  target_word_count: number
  appearing_character_ids: string
  attending_character_ids: string
  main_character_ids: string
  objectives_json: string
  discussion_json: string
  title: string
}

interface CastQuery {
  worldview_id: Id
  story_id?: Id
  source: StorySource
  keyword: string
  sort?: string
  page: number
  per_page: number
}

interface StoryCast extends OfStory {
  main_character_ids: Id[]
  supporting_character_ids: Id[]
}

interface StoryTexts extends OfStory {
  title: string
  description: string
}

/** What is left out stays as it is. */
interface ChapterChanges extends OfChapter {
  title?: string
  content?: string
  intelligence?: WorldChapterIntel | null
  outline?: string
  target_word_count?: number
}

/** A reading, which may have cost words. */
interface ReadChapter {
  intelligence?: WorldChapterIntel
}
interface RestoredChapter extends ReadChapter {
  content?: string
  word_count?: number
  word_cost?: number
}

export const worldStoryCalls = {
  prepareStoryCreation: get<{
    word_count?: number | string
    worldview?: { name?: string }
    user?: { avatar?: string }
  }>(
    'worldview.php',
    'prepare_story_creation',
  )(values<{ worldview_id: Id }>()),
  startCharacterMeeting: paidWorldForm<{ task_id?: Id; turn?: number }, StoryMeeting>(
    'start_character_meeting',
  ),
  queryMeetingTask: postWorldForm<MeetingTask, OfTask>('query_meeting_task'),
  getLatestMeetingTask: postWorldForm<{ task?: LatestMeeting | null }, { worldview_id: Id }>(
    'get_latest_meeting_task',
    { ...retry, ...seconds(15) },
  ),
  markMeetingTaskRead: postWorldForm<unknown, OfTask>('mark_meeting_task_read'),
  markMeetingTaskTimeout: postWorldForm<MeetingTask, OfTask>('mark_meeting_task_timeout'),
  generateStoryQuest: paidWorldForm<QuestReply<StoryQuest>, StoryQuestOrder>('generate_story_quest'),
  generateStoryName: paidWorldForm<SuggestedTitles, TitleOrder>('generate_story_name'),
  checkTitlePen: post<{ compliant?: boolean | number; reason?: string }>(
    'worldview.php',
    'check_title_pen',
    quiet,
  )(values<{ title: string; worldview_id: Id }>()),
  createWorldStory: postWorldForm<{ story_id?: Id; id?: Id }, NewStory>('create_world_story'),
  generateStoryCover: postWorldForm<{ image_url?: string; cover_url?: string }, CoverOrder>(
    'generate_story_cover',
  ),
  regenerateStoryCover: postWorldForm<{ cover_image?: string }, OfStory & Partial<StoryTexts>>(
    'regenerate_story_cover',
  ),
  getStoryDetail: get<StoryDetail>('worldview.php', 'get_story_detail')(values<OfStory>()),
  getStoryChapters: post<ListPage<StoryChapter>>(
    'worldview.php',
    'get_story_chapters',
    quiet,
  )(values<OfStory & PageLimitQuery>()),
  getStoryCharacters: get<ListPage<StoryCharacter & StoryMember>>(
    'worldview.php',
    'get_story_characters',
  )(values<CastQuery>()),
  updateStoryCharacters: post('worldview.php', 'update_story_characters')(values<StoryCast>()),
  updateStoryProperties: post<{ cover_image?: string }>(
    'worldview.php',
    'update_story_properties',
    quiet,
  )(values<StoryTexts & { cover_image?: string }>()),
  toggleStoryLike: post<ToggleReply>('worldview.php', 'toggle_story_like')(values<OfStory>()),
  toggleStoryFavorite: post<ToggleReply>('worldview.php', 'toggle_story_favorite')(values<OfStory>()),
  recordStoryShare: post<{ share_count?: number; heat?: number | string }>(
    'worldview.php',
    'record_story_share',
    quiet,
  )(values<OfStory & { platform: 'copy' }>()),
  getStoryComments: comments.list('worldview.php', 'get_story_comments'),
  getStoryCommentReplies: comments.replies('worldview.php', 'get_story_comment_replies'),
  addStoryComment: comments.add('worldview.php', 'add_story_comment'),
  likeStoryComment: comments.like('worldview.php', 'like_story_comment'),
  deleteMyStoryComment: comments.remove('worldview.php', 'delete_my_story_comment'),
  reportStoryComment: comments.report('worldview.php', 'report_story_comment'),
  startChapterMeeting: paidWorldForm<{ task_id?: Id; taskId?: Id }, ChapterMeeting>('start_chapter_meeting'),
  queryChapterMeetingTask: postWorldForm<MeetingTask, OfTask>('query_chapter_meeting_task'),
  markChapterMeetingRead: postWorldForm<unknown, OfTask>('mark_chapter_meeting_read'),
  markChapterMeetingTimeout: postWorldForm<unknown, OfTask>('mark_chapter_meeting_timeout'),
  generateWorldChapterQuest: paidWorldForm<QuestReply<ChapterQuest>, ChapterQuestOrder>(
    'generate_chapter_quest',
  ),
  createWorldChapter: postWorldForm<{ chapter_id?: Id; id?: Id }, NewChapter>('create_chapter'),
  getWorldChapterDetail: get<WorldChapter>('worldview.php', 'get_chapter_detail')(values<OfChapter>()),
  preDeductWorldChapterWords: post<{ task_id?: Id; redirect?: string }>(
    'worldview.php',
    'pre_deduct_chapter_words',
    quiet,
  )(values<OfChapter & { public_library_ids: Id[] }>()),
  generateWorldChapterContent: post('worldview.php', 'generate_chapter_content')(record),
  getWorldChapterHistory: get<ListPage<GenerationHistoryItem>>(
    'worldview.php',
    'get_chapter_history_list',
  )(values<OfChapter>()),
  restoreWorldChapterHistory: post<RestoredChapter>(
    'worldview.php',
    'restore_chapter_history',
  )(values<{ history_id: Id }>()),
  saveWorldChapterContent: post<{ word_cost?: number }>(
    'worldview.php',
    'save_chapter_content',
    quiet,
  )(values<ChapterChanges>()),
  syncWorldChapterIntelligence: post<ReadChapter & { redirect?: string }>(
    'worldview.php',
    'sync_chapter_intelligence',
    quiet,
  )(values<OfChapter & { content: string; title: string }>()),
  deleteWorldChapter: post('worldview.php', 'delete_chapter')(values<OfChapter>()),
}
