import { get, paid, post, quiet, record, values } from '../call-builders'
import { comments } from '../comment-calls'
import { uploadChatImage } from '../picture-upload'
import type { CharacterStyle } from '../records/character-style'
import type {
  ChatMessage,
  ChatOpening,
  ChatReply,
  ChatSession,
  ChatUiSettings,
  MemoryMoment,
  MemorySnapshot,
  MemoryType,
  RephrasedMessage,
} from '../records/chat'
import type {
  GuguAward,
  GuguLogEntry,
  GuguPlayResult,
  GuguPoints,
  GuguStory,
  PlayPage,
  PlayTask,
} from '../records/gugu'
import type { ImageTask } from '../records/image-task'
import type { Moment } from '../records/moment'
import type {
  CharacterDetail,
  OcCharacter,
  Portrait,
  PortraitCostQuote,
  ProfileTexts,
  Race,
  Traits,
  GeneratedTexts,
} from '../records/oc-character'
import type { Id, PageLimitQuery, ListPage, PageSizeQuery, ToggleReply } from '../records/reply'
import type { CharacterStory } from '../records/world-story'

interface OfCharacter {
  character_id: Id
}
interface OfMoment {
  moment_id: Id
}
/** The chat's page knows it once the chat is open. */
interface OfSession {
  session_id: Id | undefined
}
interface OfResult {
  task_id: Id
  log_id: Id
}

/** Of calls that take either for the number of rows. */
interface PageQuery extends OfCharacter {
  page: number
  page_size?: number
  limit?: number
}

interface StyleQuery extends PageSizeQuery {
  part_code: string
  era?: string
  keyword?: string
}

interface ShopQuery extends StyleQuery {
  style_type?: string
  sort?: string
  /** Keeps a random order from page to page. */
  seed?: number
  min_cost?: number | string
  max_cost?: number | string
}

/** As the character editor exports it. */
interface Look {
  bones?: object[]
  styles?: object[]
  face_params?: Record<string, number>
  parts?: object
}

/** All that is known of somebody new. */
type CharacterDraft = OfCharacter & Traits & ProfileTexts & Look

interface ProfileOrder extends CharacterDraft {
  generate_type: string
}
interface Confirmation extends CharacterDraft {
  source: 'edit' | 'album_add'
  /** It is to stand for the character. */
  set_as_display: boolean
}

/** Its look is stored already: what describes one is empty. */
interface Publication extends OfCharacter, Record<keyof Look, object> {
  publish_type: 'private' | 'co_create'
}

interface StoryQuery extends OfCharacter, PageSizeQuery {
  primary_category?: string
  secondary_category?: string
}

interface CharacterStories extends ListPage<CharacterStory> {
  /** A list, or a record of lists by name; each entry may be a mere text. */
  categories?: unknown
}

interface PlayQuery extends OfCharacter, PageLimitQuery {
  category: string
  keyword: string
  status: string
  sort: string
}

interface PlayWishes extends OfCharacter {
  play_id: Id
  params: Record<string, string>
}

interface PlayOrder extends PlayWishes {
  portrait_id: Id
  /** Whoever sends it again pays once. */
  client_token: string
}

interface Objection {
  passed?: boolean | number
  rejected?: boolean | number
  title?: string
  message?: string
  reason?: string
}

/** What is said of the story may stand beside it. */
interface FoundStory extends GuguStory {
  story?: GuguStory
}

interface FoundMoment {
  moment?: Moment
  /** Who tells it. */
  character?: OcCharacter
}

interface NewMessage extends OfSession {
  type: ChatMessage['type']
  content: string
  /** JSON text of a `ChatImage`. */
  extra: string
  /** 1: the user has read what it costs. */
  no_tip: number
}

interface MemoryQuery extends OfCharacter, PageLimitQuery {
  tab: string
  sort: string
  keyword: string
  filter_type: string
}

interface ChatExport extends OfSession {
  message_ids: Id[]
  export_type: 'text' | 'image'
  /** Behind a picture. */
  background_url?: string
}

export const characterCalls = {
  getRaces: get<Race[]>('character_creator.php', 'get_races')(),
  getCharacterStyles: get<{ styles?: CharacterStyle[] }>(
    'character_creator.php',
    'get_styles_by_category',
  )(values<ShopQuery>()),
  getCharacterWarehouse: get<{ styles?: CharacterStyle[] }>(
    'character_creator.php',
    'get_warehouse_by_category',
  )(values<StyleQuery>()),
  createCharacter: post<Partial<OfCharacter>>(
    'character_creator.php',
    'create_character',
    quiet,
  )(values<Traits>()),
  saveBaseSetting: post('character_creator.php', 'save_base_setting', quiet)(values<CharacterDraft>()),
  aiGenerateName: paid<GeneratedTexts, CharacterDraft & { style: string }>(
    'character_creator.php',
    'ai_generate_name',
    quiet,
  ),
  aiGenerateProfile: paid<GeneratedTexts, ProfileOrder>(
    'character_creator.php',
    'ai_generate_profile',
    quiet,
  ),
  previewCost: post<Partial<PortraitCostQuote>>(
    'character_creator.php',
    'preview_cost',
  )(values<OfCharacter & Pick<Look, 'styles'>>()),
  generatePortrait: post<ImageTask & { task_id?: Id }>(
    'character_creator.php',
    'generate_portrait',
    quiet,
  )(values<CharacterDraft & { async: true }>()),
  confirmCharacter: post('character_creator.php', 'confirm_character')(values<Confirmation>()),
  publishCharacter: post('character_creator.php', 'publish_character')(values<Publication>()),
  switchPublishType: post(
    'character_creator.php',
    'switch_publish_type',
  )(values<OfCharacter & { publish_type: 'co_create' }>()),
  getPortraitEditorData: get<Look & { edit_data?: Look }>(
    'character_creator.php',
    'get_portrait_editor_data',
  )(values<OfCharacter & { portrait_id: Id }>()),
  reEditCharacter: post('character_creator.php', 're_edit_character', quiet)(values<OfCharacter>()),
  getCharacterDetail: get<Partial<CharacterDetail>>(
    'character_creator.php',
    'get_character_detail',
  )(values<OfCharacter>()),
  getCharacterStories: get<CharacterStories>(
    'character_creator.php',
    'get_character_stories',
  )(values<StoryQuery>()),
  deleteCharacter: post('character_creator.php', 'delete_character')(values<OfCharacter>()),
  toggleCharacterLike: post<ToggleReply & { gugu?: GuguAward }>(
    'character_creator.php',
    'toggle_character_like',
  )(values<OfCharacter>()),
  toggleCharacterFavorite: post<ToggleReply & { gugu?: GuguAward }>(
    'character_creator.php',
    'toggle_character_favorite',
  )(values<OfCharacter>()),
  recordCharacterShare: post<{
    /** It is the first one today. */
    counted?: boolean | number
    share_count?: number
    heat?: number | string
    gugu?: GuguAward
  }>(
    'character_creator.php',
    'record_character_share',
  )(values<OfCharacter & { platform: 'copy' }>()),
  getCharacterComments: comments.list('character_creator.php', 'get_character_comments'),
  getCharacterCommentReplies: comments.replies('character_creator.php', 'get_character_comment_replies'),
  addCharacterComment: comments.add('character_creator.php', 'add_character_comment'),
  likeCharacterComment: comments.like('character_creator.php', 'like_character_comment'),
  deleteMyCharacterComment: comments.remove('character_creator.php', 'delete_my_character_comment'),
  reportCharacterComment: comments.report('character_creator.php', 'report_character_comment'),
  getCharacterGugu: get<Partial<GuguPoints>>(
    'character_creator.php',
    'get_character_gugu',
  )(values<OfCharacter>()),
  getGuguLogs: get<ListPage<GuguLogEntry>>('character_creator.php', 'get_gugu_logs')(values<PageQuery>()),
  getCharacterPortraits: get<ListPage<Portrait>>(
    'character_creator.php',
    'get_character_portraits',
  )(values<PageQuery>()),
  setDisplayPortrait: post(
    'character_creator.php',
    'set_display_portrait',
  )(values<OfCharacter & { portrait_id: Id }>()),

  getGuguPlays: get<PlayPage>('gugu_play.php', 'list')(values<PlayQuery>()),
  moderatePlayParams: post<Objection>('gugu_play.php', 'moderate_params', quiet)(values<PlayWishes>()),
  submitGuguPlay: post<{ task_id?: Id; id?: Id; log_id?: Id }>(
    'gugu_play.php',
    'submit_image',
    quiet,
  )(values<PlayOrder>()),
  getGuguPlayTaskStatus: get<PlayTask>('gugu_play.php', 'task_status')(values<{ task_id: Id }>()),
  getGuguPlayTask: get('gugu_play.php', 'get_task')(record),
  getGuguPlayResults: get<ListPage<GuguPlayResult>>(
    'gugu_play.php',
    'results',
  )(values<PageQuery & { play_id: Id }>()),
  getGuguPlayAlbum: get<ListPage<Portrait>>('gugu_play.php', 'album_list')(values<PageQuery>()),
  getGuguPlayStory: get<FoundStory>('gugu_play.php', 'get_story')(values<OfResult>()),
  viewGuguPlayStory: post('gugu_play.php', 'view_story', quiet)(values<OfResult>()),
  getGuguCollection: get<ListPage<Portrait>>('gugu_play.php', 'collection_list')(values<PageQuery>()),
  publishMomentFromPlay: post('gugu_play.php', 'publish_moment')(values<{ log_id: Id }>()),
  rejectMomentFromPlay: post('gugu_play.php', 'reject_moment')(record),

  listMomentsByCharacter: get<ListPage<Moment>>('moments.php', 'list_by_character')(values<PageQuery>()),
  listPublicMoments: get<ListPage<Moment>>('moments.php', 'list_public_random')(values<PageLimitQuery>()),
  getMomentById: get<FoundMoment>('moments.php', 'get_by_id')(values<OfMoment>()),
  likeMoment: post<ToggleReply>('moments.php', 'like_moment')(values<OfMoment>()),
  getMomentComments: comments.list('moments.php', 'get_comments'),
  getMomentCommentReplies: comments.replies('moments.php', 'get_comment_replies'),
  addMomentComment: comments.add('moments.php', 'add_comment'),
  likeMomentComment: comments.like('moments.php', 'like_comment'),
  deleteMyMomentComment: comments.remove('moments.php', 'delete_my_comment'),
  reportMomentComment: comments.report('moments.php', 'report_comment'),

  getOrCreateChatSession: post<ChatOpening>(
    'chat.php',
    'get_or_create_session',
  )(values<OfCharacter & { source: string; source_id: Id }>()),
  getChatMessages: get<ListPage<ChatMessage> & { messages?: ChatMessage[] }>(
    'chat.php',
    'get_messages',
  )(values<OfSession & { page?: number; limit: number }>()),
  sendChatMessage: post<ChatReply>('chat.php', 'send_message')(values<NewMessage>()),
  rephraseChatMessage: post<RephrasedMessage>(
    'chat.php',
    'rephrase_message',
  )(values<OfSession & { message_id: Id; idea: string }>()),
  deleteChatMessage: post<{ deleted_ids?: Id[] }>(
    'chat.php',
    'delete_message',
  )(values<OfSession & { message_id: Id }>()),
  clearChatMessages: post('chat.php', 'clear_messages')(values<OfSession>()),
  listChatMoments: get<ListPage<MemoryMoment>>('chat.php', 'list_moments')(values<MemoryQuery>()),
  switchChatMoment: post<{ session?: ChatSession; snapshot?: MemorySnapshot }>(
    'chat.php',
    'switch_moment',
  )(values<OfSession & { moment_type: MemoryType; moment_id: Id }>()),
  updateChatWallpaper: post('chat.php', 'update_wallpaper')(values<OfSession & { wallpaper_url: string }>()),
  getChatSessionUi: post<{ ui?: Partial<ChatUiSettings>; session?: ChatSession }>(
    'chat.php',
    'get_session_ui',
  )(values<OfSession>()),
  updateChatSessionUi: post<{ ui?: Partial<ChatUiSettings> }>(
    'chat.php',
    'update_session_ui',
  )(values<OfSession & { ui: ChatUiSettings }>()),
  toggleDeductTip: post('chat.php', 'toggle_deduct_tip')(values<OfSession & { value: 1 }>()),
  exportChat: post<{ content?: string; text?: string; image_base64?: string }>(
    'chat.php',
    'export_chat',
  )(values<ChatExport>()),
  uploadChatImage,
}
