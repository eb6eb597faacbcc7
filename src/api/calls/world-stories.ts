import {
  get,
  paidWorldForm,
  post,
  postWorldForm,
  noLoadingIndicator,
  anyFields,
  retry,
  timeoutSeconds,
  fieldsOf,
} from '../call-builders'
import { commentCalls } from '../comment-calls'
import type { GenerationHistoryItem } from '../records/generation'
import type { LatestMeeting, MeetingTask, QuestReply } from '../records/meeting'
import type { Id, PageLimitQuery, ListPage, ToggleReply } from '../records/reply'
import type { StoryDetail, StoryMember } from '../records/world'
import type {
  ChapterQuest,
  StoryChapter,
  StoryCharacter,
  StoryQuest,
  CharacterSource,
  SuggestedTitles,
  WorldChapter,
  WorldChapterIntel,
} from '../records/world-story'

interface StoryRef {
  story_id: Id
}
interface ChapterRef {
  chapter_id: Id
}
interface TaskRef {
  task_id: Id
}

/**
 * The request that starts a discussion between characters. It is sent as a form, so each list of ids is JSON text.
 */
interface MeetingRequest {
  worldview_id: Id
  appearing_character_ids: string
  attending_character_ids: string
  /** The earlier discussion that this one continues. Left out for a new discussion. */
  parent_task_id?: Id
  user_opinion?: string
}

interface StoryMeetingRequest extends MeetingRequest, MainCharacters {
  /** The readers for whom the story is written: 1 for men, 2 for women. */
  gender: number
  seed: number
}

interface ChapterMeetingRequest extends MeetingRequest, StoryRef {
  target_word_count: number
}

interface MainCharacters {
  main_character_ids: string
  main_character_id: Id
}

interface StoryQuestRequest extends TaskRef, MainCharacters {
  worldview_id: Id
  gender: number
}

interface ChapterQuestRequest extends TaskRef, StoryRef {
  worldview_id: Id
  target_word_count: number
  gender: number
  main_character_ids: Id[]
}

interface TitleRequest extends MainCharacters {
  worldview_id: Id
  gender: number
  /** Asks for chapter titles. If it is left out, the service suggests titles for the whole story. */
  title_type?: 'chapter'
  character_ids: string
  /** The goals of the story or chapter, as JSON text. */
  story_quest: string
  /** The titles that the service has already suggested, as the JSON text of a list. It suggests other ones. */
  previous_titles?: string
}

interface StoryCoverRequest {
  worldview_id: Id
  title: string
  author_name: string
  cover_type: 'ai' | 'system'
  category: string
  gender: number
  /** The goals of the story, as JSON text. */
  objectives: string
  /** The address of a character's portrait. The AI can draw this face on the cover. */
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
  /** The relationships between the characters as JSON text, or an empty text if there are none. */
  relationship_network_json: string
  character_ids: string
}

interface NewChapter extends TaskRef, StoryRef {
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
  source: CharacterSource
  keyword: string
  sort?: string
  page: number
  per_page: number
}

interface StoryCast extends StoryRef {
  main_character_ids: Id[]
  supporting_character_ids: Id[]
}

interface StoryTexts extends StoryRef {
  title: string
  description: string
}

/** Changes of a chapter. Fields that are left out keep their values. */
interface ChapterChanges extends ChapterRef {
  title?: string
  content?: string
  intelligence?: WorldChapterIntel | null
  outline?: string
  target_word_count?: number
}

/** What AI has found in the text of a chapter, such as new memories of the characters. */
interface ChapterIntelReply {
  intelligence?: WorldChapterIntel
}
interface RestoredChapter extends ChapterIntelReply {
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
  )(fieldsOf<{ worldview_id: Id }>()),
  startCharacterMeeting: paidWorldForm<{ task_id?: Id; turn?: number }, StoryMeetingRequest>(
    'start_character_meeting',
  ),
  queryMeetingTask: postWorldForm<MeetingTask, TaskRef>('query_meeting_task'),
  getLatestMeetingTask: postWorldForm<{ task?: LatestMeeting | null }, { worldview_id: Id }>(
    'get_latest_meeting_task',
    { ...retry, ...timeoutSeconds(15) },
  ),
  markMeetingTaskRead: postWorldForm<unknown, TaskRef>('mark_meeting_task_read'),
  markMeetingTaskTimeout: postWorldForm<MeetingTask, TaskRef>('mark_meeting_task_timeout'),
  generateStoryQuest: paidWorldForm<QuestReply<StoryQuest>, StoryQuestRequest>('generate_story_quest'),
  generateStoryName: paidWorldForm<SuggestedTitles, TitleRequest>('generate_story_name'),
  checkTitlePen: post<{ compliant?: boolean | number; reason?: string }>(
    'worldview.php',
    'check_title_pen',
    noLoadingIndicator,
  )(fieldsOf<{ title: string; worldview_id: Id }>()),
  createWorldStory: postWorldForm<{ story_id?: Id; id?: Id }, NewStory>('create_world_story'),
  generateStoryCover: postWorldForm<{ image_url?: string; cover_url?: string }, StoryCoverRequest>(
    'generate_story_cover',
  ),
  regenerateStoryCover: postWorldForm<{ cover_image?: string }, StoryRef & Partial<StoryTexts>>(
    'regenerate_story_cover',
  ),
  getStoryDetail: get<StoryDetail>('worldview.php', 'get_story_detail')(fieldsOf<StoryRef>()),
  getStoryChapters: post<ListPage<StoryChapter>>(
    'worldview.php',
    'get_story_chapters',
    noLoadingIndicator,
  )(fieldsOf<StoryRef & PageLimitQuery>()),
  getStoryCharacters: get<ListPage<StoryCharacter & StoryMember>>(
    'worldview.php',
    'get_story_characters',
  )(fieldsOf<CastQuery>()),
  updateStoryCharacters: post('worldview.php', 'update_story_characters')(fieldsOf<StoryCast>()),
  updateStoryProperties: post<{ cover_image?: string }>(
    'worldview.php',
    'update_story_properties',
    noLoadingIndicator,
  )(fieldsOf<StoryTexts & { cover_image?: string }>()),
  toggleStoryLike: post<ToggleReply>('worldview.php', 'toggle_story_like')(fieldsOf<StoryRef>()),
  toggleStoryFavorite: post<ToggleReply>('worldview.php', 'toggle_story_favorite')(fieldsOf<StoryRef>()),
  recordStoryShare: post<{ share_count?: number; heat?: number | string }>(
    'worldview.php',
    'record_story_share',
    noLoadingIndicator,
  )(fieldsOf<StoryRef & { platform: 'copy' }>()),
  getStoryComments: commentCalls.list('worldview.php', 'get_story_comments'),
  getStoryCommentReplies: commentCalls.replies('worldview.php', 'get_story_comment_replies'),
  addStoryComment: commentCalls.add('worldview.php', 'add_story_comment'),
  likeStoryComment: commentCalls.like('worldview.php', 'like_story_comment'),
  deleteMyStoryComment: commentCalls.remove('worldview.php', 'delete_my_story_comment'),
  reportStoryComment: commentCalls.report('worldview.php', 'report_story_comment'),
  startChapterMeeting: paidWorldForm<{ task_id?: Id; taskId?: Id }, ChapterMeetingRequest>(
    'start_chapter_meeting',
  ),
  queryChapterMeetingTask: postWorldForm<MeetingTask, TaskRef>('query_chapter_meeting_task'),
  markChapterMeetingRead: postWorldForm<unknown, TaskRef>('mark_chapter_meeting_read'),
  markChapterMeetingTimeout: postWorldForm<unknown, TaskRef>('mark_chapter_meeting_timeout'),
  generateWorldChapterQuest: paidWorldForm<QuestReply<ChapterQuest>, ChapterQuestRequest>(
    'generate_chapter_quest',
  ),
  createWorldChapter: postWorldForm<{ chapter_id?: Id; id?: Id }, NewChapter>('create_chapter'),
  getWorldChapterDetail: get<WorldChapter>('worldview.php', 'get_chapter_detail')(fieldsOf<ChapterRef>()),
  preDeductWorldChapterWords: post<{ task_id?: Id; redirect?: string }>(
    'worldview.php',
    'pre_deduct_chapter_words',
    noLoadingIndicator,
  )(fieldsOf<ChapterRef & { public_library_ids: Id[] }>()),
  generateWorldChapterContent: post('worldview.php', 'generate_chapter_content')(anyFields),
  getWorldChapterHistory: get<ListPage<GenerationHistoryItem>>(
    'worldview.php',
    'get_chapter_history_list',
  )(fieldsOf<ChapterRef>()),
  restoreWorldChapterHistory: post<RestoredChapter>(
    'worldview.php',
    'restore_chapter_history',
  )(fieldsOf<{ history_id: Id }>()),
  saveWorldChapterContent: post<{ word_cost?: number }>(
    'worldview.php',
    'save_chapter_content',
    noLoadingIndicator,
  )(fieldsOf<ChapterChanges>()),
  syncWorldChapterIntelligence: post<ChapterIntelReply & { redirect?: string }>(
    'worldview.php',
    'sync_chapter_intelligence',
    noLoadingIndicator,
  )(fieldsOf<ChapterRef & { content: string; title: string }>()),
  deleteWorldChapter: post('worldview.php', 'delete_chapter')(fieldsOf<ChapterRef>()),
}
