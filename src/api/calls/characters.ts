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
interface PlayResultRef {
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

/** A character that is still being created, with everything that the user has chosen or typed so far. */
type CharacterDraft = CharacterRef & Traits & ProfileTexts & Look

interface ProfileRequest extends CharacterDraft {
  generate_type: string
}
interface Confirmation extends CharacterDraft {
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
  /**
   * The categories by which the stories can be filtered: a list, or a record of lists by name. An entry can be a
   * plain text.
   */
  categories?: unknown
}

interface PlayQuery extends CharacterRef, PageLimitQuery {
  category: string
  keyword: string
  status: string
  sort: string
}

interface PlayParams extends CharacterRef {
  play_id: Id
  params: Record<string, string>
}

interface PlayRequest extends PlayParams {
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

/** The story is in `story` or directly in the reply. Some of its fields can be beside `story`. */
interface PlayStoryReply extends GuguStory {
  story?: GuguStory
}

interface MomentReply {
  moment?: Moment
  /** The character who posted the moment. */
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
  )(values<ShopQuery>()),
  getCharacterWarehouse: get<{ styles?: CharacterStyle[] }>(
    'character_creator.php',
    'get_warehouse_by_category',
  )(values<StyleQuery>()),
  createCharacter: post<Partial<CharacterRef>>(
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
  aiGenerateProfile: paid<GeneratedTexts, ProfileRequest>(
    'character_creator.php',
    'ai_generate_profile',
    quiet,
  ),
  previewCost: post<Partial<PortraitCostQuote>>(
    'character_creator.php',
    'preview_cost',
  )(values<CharacterRef & Pick<Look, 'styles'>>()),
  generatePortrait: post<ImageTask & { task_id?: Id }>(
    'character_creator.php',
    'generate_portrait',
    quiet,
  )(values<CharacterDraft & { async: true }>()),
  confirmCharacter: post('character_creator.php', 'confirm_character')(values<Confirmation>()),
  publishCharacter: post('character_creator.php', 'publish_character')(values<PublishRequest>()),
  switchPublishType: post(
    'character_creator.php',
    'switch_publish_type',
  )(values<CharacterRef & { publish_type: 'co_create' }>()),
  getPortraitEditorData: get<Look & { edit_data?: Look }>(
    'character_creator.php',
    'get_portrait_editor_data',
  )(values<CharacterRef & { portrait_id: Id }>()),
  reEditCharacter: post('character_creator.php', 're_edit_character', quiet)(values<CharacterRef>()),
  getCharacterDetail: get<Partial<CharacterDetail>>(
    'character_creator.php',
    'get_character_detail',
  )(values<CharacterRef>()),
  getCharacterStories: get<CharacterStories>(
    'character_creator.php',
    'get_character_stories',
  )(values<StoryQuery>()),
  deleteCharacter: post('character_creator.php', 'delete_character')(values<CharacterRef>()),
  toggleCharacterLike: post<ToggleReply & { gugu?: GuguAward }>(
    'character_creator.php',
    'toggle_character_like',
  )(values<CharacterRef>()),
  toggleCharacterFavorite: post<ToggleReply & { gugu?: GuguAward }>(
    'character_creator.php',
    'toggle_character_favorite',
  )(values<CharacterRef>()),
  recordCharacterShare: post<{
    /** Whether this share increases the share count. Only the first one of a day does. */
    counted?: boolean | number
    share_count?: number
    heat?: number | string
    gugu?: GuguAward
  }>(
    'character_creator.php',
    'record_character_share',
  )(values<CharacterRef & { platform: 'copy' }>()),
  getCharacterComments: comments.list('character_creator.php', 'get_character_comments'),
  getCharacterCommentReplies: comments.replies('character_creator.php', 'get_character_comment_replies'),
  addCharacterComment: comments.add('character_creator.php', 'add_character_comment'),
  likeCharacterComment: comments.like('character_creator.php', 'like_character_comment'),
  deleteMyCharacterComment: comments.remove('character_creator.php', 'delete_my_character_comment'),
  reportCharacterComment: comments.report('character_creator.php', 'report_character_comment'),
  getCharacterGugu: get<Partial<GuguPoints>>(
    'character_creator.php',
    'get_character_gugu',
  )(values<CharacterRef>()),
  getGuguLogs: get<ListPage<GuguLogEntry>>(
    'character_creator.php',
    'get_gugu_logs',
  )(values<CharacterPageQuery>()),
  getCharacterPortraits: get<ListPage<Portrait>>(
    'character_creator.php',
    'get_character_portraits',
  )(values<CharacterPageQuery>()),
  setDisplayPortrait: post(
    'character_creator.php',
    'set_display_portrait',
  )(values<CharacterRef & { portrait_id: Id }>()),

  getGuguPlays: get<PlayPage>('gugu_play.php', 'list')(values<PlayQuery>()),
  moderatePlayParams: post<ParamsReview>('gugu_play.php', 'moderate_params', quiet)(values<PlayParams>()),
  submitGuguPlay: post<{ task_id?: Id; id?: Id; log_id?: Id }>(
    'gugu_play.php',
    'submit_image',
    quiet,
  )(values<PlayRequest>()),
  getGuguPlayTaskStatus: get<PlayTask>('gugu_play.php', 'task_status')(values<{ task_id: Id }>()),
  getGuguPlayTask: get('gugu_play.php', 'get_task')(record),
  getGuguPlayResults: get<ListPage<GuguPlayResult>>(
    'gugu_play.php',
    'results',
  )(values<CharacterPageQuery & { play_id: Id }>()),
  getGuguPlayAlbum: get<ListPage<Portrait>>('gugu_play.php', 'album_list')(values<CharacterPageQuery>()),
  getGuguPlayStory: get<PlayStoryReply>('gugu_play.php', 'get_story')(values<PlayResultRef>()),
  viewGuguPlayStory: post('gugu_play.php', 'view_story', quiet)(values<PlayResultRef>()),
  getGuguCollection: get<ListPage<Portrait>>(
    'gugu_play.php',
    'collection_list',
  )(values<CharacterPageQuery>()),
  publishMomentFromPlay: post('gugu_play.php', 'publish_moment')(values<{ log_id: Id }>()),
  rejectMomentFromPlay: post('gugu_play.php', 'reject_moment')(record),

  listMomentsByCharacter: get<ListPage<Moment>>(
    'moments.php',
    'list_by_character',
  )(values<CharacterPageQuery>()),
  listPublicMoments: get<ListPage<Moment>>('moments.php', 'list_public_random')(values<PageLimitQuery>()),
  getMomentById: get<MomentReply>('moments.php', 'get_by_id')(values<MomentRef>()),
  likeMoment: post<ToggleReply>('moments.php', 'like_moment')(values<MomentRef>()),
  getMomentComments: comments.list('moments.php', 'get_comments'),
  getMomentCommentReplies: comments.replies('moments.php', 'get_comment_replies'),
  addMomentComment: comments.add('moments.php', 'add_comment'),
  likeMomentComment: comments.like('moments.php', 'like_comment'),
  deleteMyMomentComment: comments.remove('moments.php', 'delete_my_comment'),
  reportMomentComment: comments.report('moments.php', 'report_comment'),

  getOrCreateChatSession: post<ChatOpening>(
    'chat.php',
    'get_or_create_session',
  )(values<CharacterRef & { source: string; source_id: Id }>()),
  getChatMessages: get<ListPage<ChatMessage> & { messages?: ChatMessage[] }>(
    'chat.php',
    'get_messages',
  )(values<SessionRef & { page?: number; limit: number }>()),
  sendChatMessage: post<ChatReply>('chat.php', 'send_message')(values<NewMessage>()),
  rephraseChatMessage: post<RephrasedMessage>(
    'chat.php',
    'rephrase_message',
  )(values<SessionRef & { message_id: Id; idea: string }>()),
  deleteChatMessage: post<{ deleted_ids?: Id[] }>(
    'chat.php',
    'delete_message',
  )(values<SessionRef & { message_id: Id }>()),
  clearChatMessages: post('chat.php', 'clear_messages')(values<SessionRef>()),
  listChatMoments: get<ListPage<MemoryMoment>>('chat.php', 'list_moments')(values<MemoryQuery>()),
  switchChatMoment: post<{ session?: ChatSession; snapshot?: MemorySnapshot }>(
    'chat.php',
    'switch_moment',
  )(values<SessionRef & { moment_type: MemoryType; moment_id: Id }>()),
  updateChatWallpaper: post('chat.php', 'update_wallpaper')(values<SessionRef & { wallpaper_url: string }>()),
  getChatSessionUi: post<{ ui?: Partial<ChatUiSettings>; session?: ChatSession }>(
    'chat.php',
    'get_session_ui',
  )(values<SessionRef>()),
  updateChatSessionUi: post<{ ui?: Partial<ChatUiSettings> }>(
    'chat.php',
    'update_session_ui',
  )(values<SessionRef & { ui: ChatUiSettings }>()),
  toggleDeductTip: post('chat.php', 'toggle_deduct_tip')(values<SessionRef & { value: 1 }>()),
  exportChat: post<{ content?: string; text?: string; image_base64?: string }>(
    'chat.php',
    'export_chat',
  )(values<ChatExport>()),
  uploadChatImage,
}
