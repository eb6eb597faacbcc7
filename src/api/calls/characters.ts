import { get, paid, post, noLoadingIndicator, anyFields, fieldsOf } from '../call-builders'
import { commentCalls } from '../comment-calls'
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
  AdventureListPage,
  AdventureProgress,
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

interface CharacterRef {
  character_id: Id
}
interface MomentRef {
  moment_id: Id
}
/** The id is undefined until the service has opened the chat. */
interface SessionRef {
  session_id: Id | undefined
}
interface AdventureResultRef {
  task_id: Id
  log_id: Id
}

/** The number of rows per page can be sent as `page_size` or as `limit`. */
interface CharacterPageQuery extends CharacterRef {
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
  /** Selects a random order. All pages of a list are requested with the same seed, so that no item appears twice. */
  seed?: number
  min_cost?: number | string
  max_cost?: number | string
}

/** The appearance of a character, as the character editor exports it. */
interface Look {
  bones?: object[]
  styles?: object[]
  face_params?: Record<string, number>
  parts?: object
}

/** The character in the character editor, with everything that the user has chosen or typed so far. */
type CharacterDraft = CharacterRef & Traits & ProfileTexts & Look

interface ProfileRequest extends CharacterDraft {
  generate_type: string
}
interface NewPortrait extends CharacterDraft {
  source: 'edit' | 'album_add'
  /** Whether the new portrait becomes the one that represents the character. */
  set_as_display: boolean
}

/** Publishes a character. Its appearance is already stored, so the fields for it are sent empty. */
interface PublishRequest extends CharacterRef, Record<keyof Look, object> {
  publish_type: 'private' | 'co_create'
}

interface StoryQuery extends CharacterRef, PageSizeQuery {
  primary_category?: string
  secondary_category?: string
}

interface CharacterStories extends ListPage<CharacterStory> {
  /** The categories by which the stories can be filtered. Their format varies: read them with `readCategories`. */
  categories?: unknown
}

interface AdventureQuery extends CharacterRef, PageLimitQuery {
  category: string
  keyword: string
  status: string
  sort: string
}

interface AdventureParams extends CharacterRef {
  play_id: Id
  params: Record<string, string>
}

interface AdventureRequest extends AdventureParams {
  portrait_id: Id
  /** Identifies this request. If the app sends it again with the same token, the user is charged only once. */
  client_token: string
}

interface ParamsReview {
  passed?: boolean | number
  rejected?: boolean | number
  title?: string
  message?: string
  reason?: string
}

/** The story can be in `story`, directly in the reply, or divided between both. */
interface AdventureStoryReply extends GuguStory {
  story?: GuguStory
}

interface MomentReply {
  moment?: Moment
  /** The character who has written the post (`moment`). */
  character?: OcCharacter
}

interface NewMessage extends SessionRef {
  type: ChatMessage['type']
  content: string
  /** The attached image: the JSON text of a `ChatImage`. */
  extra: string
  /** 1 if the user has ticked 不再提示, so that the cost of a message is no longer explained. */
  no_tip: number
}

interface MemoryQuery extends CharacterRef, PageLimitQuery {
  tab: string
  sort: string
  keyword: string
  filter_type: string
}

interface ChatExport extends SessionRef {
  message_ids: Id[]
  export_type: 'text' | 'image'
  /** The background, if the chat is exported as an image. */
  background_url?: string
}

export const characterCalls = {
  getRaces: get<Race[]>('character_creator.php', 'get_races')(),
  getCharacterStyles: get<{ styles?: CharacterStyle[] }>(
    'character_creator.php',
    'get_styles_by_category',
  )(fieldsOf<ShopQuery>()),
  getCharacterWarehouse: get<{ styles?: CharacterStyle[] }>(
    'character_creator.php',
    'get_warehouse_by_category',
  )(fieldsOf<StyleQuery>()),
  createCharacter: post<Partial<CharacterRef>>(
    'character_creator.php',
    'create_character',
    noLoadingIndicator,
  )(fieldsOf<Traits>()),
  saveBaseSetting: post(
    'character_creator.php',
    'save_base_setting',
    noLoadingIndicator,
  )(fieldsOf<CharacterDraft>()),
  aiGenerateName: paid<GeneratedTexts, CharacterDraft & { style: string }>(
    'character_creator.php',
    'ai_generate_name',
    noLoadingIndicator,
  ),
  aiGenerateProfile: paid<GeneratedTexts, ProfileRequest>(
    'character_creator.php',
    'ai_generate_profile',
    noLoadingIndicator,
  ),
  previewCost: post<Partial<PortraitCostQuote>>(
    'character_creator.php',
    'preview_cost',
  )(fieldsOf<CharacterRef & Pick<Look, 'styles'>>()),
  generatePortrait: post<ImageTask & { task_id?: Id }>(
    'character_creator.php',
    'generate_portrait',
    noLoadingIndicator,
  )(fieldsOf<CharacterDraft & { async: true }>()),
  confirmCharacter: post('character_creator.php', 'confirm_character')(fieldsOf<NewPortrait>()),
  publishCharacter: post('character_creator.php', 'publish_character')(fieldsOf<PublishRequest>()),
  switchPublishType: post(
    'character_creator.php',
    'switch_publish_type',
  )(fieldsOf<CharacterRef & { publish_type: 'co_create' }>()),
  getPortraitEditorData: get<Look & { edit_data?: Look }>(
    'character_creator.php',
    'get_portrait_editor_data',
  )(fieldsOf<CharacterRef & { portrait_id: Id }>()),
  reEditCharacter: post(
    'character_creator.php',
    're_edit_character',
    noLoadingIndicator,
  )(fieldsOf<CharacterRef>()),
  getCharacterDetail: get<Partial<CharacterDetail>>(
    'character_creator.php',
    'get_character_detail',
  )(fieldsOf<CharacterRef>()),
  getCharacterStories: get<CharacterStories>(
    'character_creator.php',
    'get_character_stories',
  )(fieldsOf<StoryQuery>()),
  deleteCharacter: post('character_creator.php', 'delete_character')(fieldsOf<CharacterRef>()),
  toggleCharacterLike: post<ToggleReply & { gugu?: GuguAward }>(
    'character_creator.php',
    'toggle_character_like',
  )(fieldsOf<CharacterRef>()),
  toggleCharacterFavorite: post<ToggleReply & { gugu?: GuguAward }>(
    'character_creator.php',
    'toggle_character_favorite',
  )(fieldsOf<CharacterRef>()),
  recordCharacterShare: post<{
    /** Whether this share increases the share count. Only the first one of a day does. */
    counted?: boolean | number
    share_count?: number
    heat?: number | string
    gugu?: GuguAward
  }>(
    'character_creator.php',
    'record_character_share',
  )(fieldsOf<CharacterRef & { platform: 'copy' }>()),
  getCharacterComments: commentCalls.list('character_creator.php', 'get_character_comments'),
  getCharacterCommentReplies: commentCalls.replies('character_creator.php', 'get_character_comment_replies'),
  addCharacterComment: commentCalls.add('character_creator.php', 'add_character_comment'),
  likeCharacterComment: commentCalls.like('character_creator.php', 'like_character_comment'),
  deleteMyCharacterComment: commentCalls.remove('character_creator.php', 'delete_my_character_comment'),
  reportCharacterComment: commentCalls.report('character_creator.php', 'report_character_comment'),
  getCharacterGugu: get<Partial<GuguPoints>>(
    'character_creator.php',
    'get_character_gugu',
  )(fieldsOf<CharacterRef>()),
  getGuguLogs: get<ListPage<GuguLogEntry>>(
    'character_creator.php',
    'get_gugu_logs',
  )(fieldsOf<CharacterPageQuery>()),
  getCharacterPortraits: get<ListPage<Portrait>>(
    'character_creator.php',
    'get_character_portraits',
  )(fieldsOf<CharacterPageQuery>()),
  setDisplayPortrait: post(
    'character_creator.php',
    'set_display_portrait',
  )(fieldsOf<CharacterRef & { portrait_id: Id }>()),

  getGuguPlays: get<AdventureListPage>('gugu_play.php', 'list')(fieldsOf<AdventureQuery>()),
  moderatePlayParams: post<ParamsReview>(
    'gugu_play.php',
    'moderate_params',
    noLoadingIndicator,
  )(fieldsOf<AdventureParams>()),
  submitGuguPlay: post<{ task_id?: Id; id?: Id; log_id?: Id }>(
    'gugu_play.php',
    'submit_image',
    noLoadingIndicator,
  )(fieldsOf<AdventureRequest>()),
  getGuguPlayTaskStatus: get<AdventureProgress>('gugu_play.php', 'task_status')(fieldsOf<{ task_id: Id }>()),
  getGuguPlayTask: get('gugu_play.php', 'get_task')(anyFields),
  getGuguPlayResults: get<ListPage<GuguPlayResult>>(
    'gugu_play.php',
    'results',
  )(fieldsOf<CharacterPageQuery & { play_id: Id }>()),
  getGuguPlayAlbum: get<ListPage<Portrait>>('gugu_play.php', 'album_list')(fieldsOf<CharacterPageQuery>()),
  getGuguPlayStory: get<AdventureStoryReply>('gugu_play.php', 'get_story')(fieldsOf<AdventureResultRef>()),
  viewGuguPlayStory: post('gugu_play.php', 'view_story', noLoadingIndicator)(fieldsOf<AdventureResultRef>()),
  getGuguCollection: get<ListPage<Portrait>>(
    'gugu_play.php',
    'collection_list',
  )(fieldsOf<CharacterPageQuery>()),
  publishMomentFromPlay: post('gugu_play.php', 'publish_moment')(fieldsOf<{ log_id: Id }>()),
  rejectMomentFromPlay: post('gugu_play.php', 'reject_moment')(anyFields),

  listMomentsByCharacter: get<ListPage<Moment>>(
    'moments.php',
    'list_by_character',
  )(fieldsOf<CharacterPageQuery>()),
  listPublicMoments: get<ListPage<Moment>>('moments.php', 'list_public_random')(fieldsOf<PageLimitQuery>()),
  getMomentById: get<MomentReply>('moments.php', 'get_by_id')(fieldsOf<MomentRef>()),
  likeMoment: post<ToggleReply>('moments.php', 'like_moment')(fieldsOf<MomentRef>()),
  getMomentComments: commentCalls.list('moments.php', 'get_comments'),
  getMomentCommentReplies: commentCalls.replies('moments.php', 'get_comment_replies'),
  addMomentComment: commentCalls.add('moments.php', 'add_comment'),
  likeMomentComment: commentCalls.like('moments.php', 'like_comment'),
  deleteMyMomentComment: commentCalls.remove('moments.php', 'delete_my_comment'),
  reportMomentComment: commentCalls.report('moments.php', 'report_comment'),

  getOrCreateChatSession: post<ChatOpening>(
    'chat.php',
    'get_or_create_session',
  )(fieldsOf<CharacterRef & { source: string; source_id: Id }>()),
  getChatMessages: get<ListPage<ChatMessage> & { messages?: ChatMessage[] }>(
    'chat.php',
    'get_messages',
  )(fieldsOf<SessionRef & { page?: number; limit: number }>()),
  sendChatMessage: post<ChatReply>('chat.php', 'send_message')(fieldsOf<NewMessage>()),
  rephraseChatMessage: post<RephrasedMessage>(
    'chat.php',
    'rephrase_message',
  )(fieldsOf<SessionRef & { message_id: Id; idea: string }>()),
  deleteChatMessage: post<{ deleted_ids?: Id[] }>(
    'chat.php',
    'delete_message',
  )(fieldsOf<SessionRef & { message_id: Id }>()),
  clearChatMessages: post('chat.php', 'clear_messages')(fieldsOf<SessionRef>()),
  listChatMoments: get<ListPage<MemoryMoment>>('chat.php', 'list_moments')(fieldsOf<MemoryQuery>()),
  switchChatMoment: post<{ session?: ChatSession; snapshot?: MemorySnapshot }>(
    'chat.php',
    'switch_moment',
  )(fieldsOf<SessionRef & { moment_type: MemoryType; moment_id: Id }>()),
  updateChatWallpaper: post(
    'chat.php',
    'update_wallpaper',
  )(fieldsOf<SessionRef & { wallpaper_url: string }>()),
  getChatSessionUi: post<{ ui?: Partial<ChatUiSettings>; session?: ChatSession }>(
    'chat.php',
    'get_session_ui',
  )(fieldsOf<SessionRef>()),
  updateChatSessionUi: post<{ ui?: Partial<ChatUiSettings> }>(
    'chat.php',
    'update_session_ui',
  )(fieldsOf<SessionRef & { ui: ChatUiSettings }>()),
  toggleDeductTip: post('chat.php', 'toggle_deduct_tip')(fieldsOf<SessionRef & { value: 1 }>()),
  exportChat: post<{ content?: string; text?: string; image_base64?: string }>(
    'chat.php',
    'export_chat',
  )(fieldsOf<ChatExport>()),
  uploadChatImage,
}
