import { formEncoded, get, paid, post, noLoadingIndicator, fieldsOf } from '../call-builders'
import { commentCalls } from '../comment-calls'
import type { RelationshipGraph } from '../records/relationship-graph'
import type { Id, ListPage, PageSizeQuery, ToggleReply } from '../records/reply'
import type {
  ResidentCandidate,
  ContinentTemplate,
  EraDimension,
  LevelSystem,
  MapCell,
  MapElement,
  MapMarker,
  ModerationResult,
  PlacedContinent,
  Resident,
  RuleConfig,
  World,
  WorldOptions,
  WorldStory,
} from '../records/world'

interface WorldRef {
  worldview_id: Id
}
/** A world that is still being created. Its id is null until the service has stored the draft. */
interface WorldDraftRef {
  worldview_id: Id | null
}

interface ResidentQuery extends WorldRef, PageSizeQuery {
  /** Only characters of this gender are returned. An empty text returns all. */
  gender?: string
  keyword?: string
}

interface CandidateQuery extends WorldRef, PageSizeQuery {
  source: 'mine' | 'co_create'
  keyword: string
  filter_gender: string
  filter_occupation: string
  sort_field?: string
  sort_order?: string
}

interface ResidentRole extends WorldRef {
  role_title: string
  intro: string
}

interface StoryQuery extends WorldRef, PageSizeQuery {
  sort?: 'newest' | 'hottest' | 'chapters'
  /** Only stories for these readers are returned: 1 for men, 2 for women. 0 returns all stories. */
  gender?: number
  primary_category?: string
  secondary_category?: string
  keyword?: string
}

interface CategoryQuery extends WorldRef, PageSizeQuery {
  type: 'primary' | 'secondary'
  keyword: string
}

/** The world or story to which a relationship graph belongs. For the world itself, `story_id` is 0. */
interface GraphOwner {
  worldview_id?: Id
  story_id: Id
}

interface NewRelationships extends GraphOwner {
  /** The JSON text of a list of relationships. */
  relationships: string
  /** 1 if these relationships replace all stored ones. */
  clear_all: number
}

interface ModerationRequest {
  texts: (string | { text: string; label: string })[]
  /** Whether the service also checks the texts for protected names. */
  check_copyright?: boolean
}

/**
 * The author's choices for a new world. Lists are sent as JSON text. `config_snapshot` contains all choices in one
 * JSON text.
 */
interface NewWorld {
  name: string
  world_type_id: Id | null
  power_source_ids: string
  power_level_id: Id | null
  power_limit_ids: string
  continent_id: Id | null
  custom_continent: string
  climate_ids: string
  terrain_ids: string
  map_style_id: Id | null
  factions: string
  era: string
  config_snapshot: string
}

interface PublishRequest extends WorldDraftRef {
  description: string
  visibility: 'public' | 'private'
  name: string
}

interface WorldNameRequest extends WorldRef {
  config_snapshot: string
  worldview_context: string
}

interface PlaceTextRequest extends WorldRef {
  continent_template_name: string
  /** The kind of region that the text is about. Left out if the text is about the continent itself. */
  element_type?: string
  generate_type: 'name' | 'desc'
  worldview_context: string
}

interface WorldTextRequest extends WorldRef {
  worldview_name: string
  /** The author's choices for the world, as JSON text. */
  config: string
}

/** The map of a world. The request has to contain all continents: the service deletes those that are missing. */
interface WorldLayout extends WorldRef {
  bg_type?: string
  /** A new continent has the id 0. The reply contains its new id under the `client_id` that the app gave it. */
  continents: (PlacedContinent & { client_id: Id; id: Id })[]
}

type RuleInstance = RuleConfig & { rule_type: 'power_source' | 'power_limit' }

interface PriceReply {
  is_free?: boolean | number | string
  cost?: number | string
}

export const worldCalls = {
  getWorldViewOptions: get<Partial<WorldOptions> & { dimensions?: EraDimension[] }>(
    'worldview.php',
    'get_options',
  )(),
  getWorldEraDimensions: get<{ dimensions?: EraDimension[] }>('worldview.php', 'get_era_dimensions')(),
  getWorldviewDetail: get<World>('worldview.php', 'detail')(fieldsOf<{ id: Id | null }>()),
  toggleWorldviewLike: post<ToggleReply>('worldview.php', 'toggle_worldview_like')(fieldsOf<WorldRef>()),
  toggleWorldviewFavorite: post<ToggleReply>(
    'worldview.php',
    'toggle_worldview_favorite',
  )(fieldsOf<WorldRef>()),
  recordWorldviewShare: post(
    'worldview.php',
    'record_worldview_share',
    noLoadingIndicator,
  )(fieldsOf<WorldRef & { platform: 'copy' }>()),
  getWorldviewComments: commentCalls.list('worldview.php', 'get_worldview_comments'),
  getWorldviewCommentReplies: commentCalls.replies('worldview.php', 'get_worldview_comment_replies'),
  addWorldviewComment: commentCalls.add('worldview.php', 'add_worldview_comment'),
  likeWorldviewComment: commentCalls.like('worldview.php', 'like_worldview_comment'),
  deleteMyWorldviewComment: commentCalls.remove('worldview.php', 'delete_my_worldview_comment'),
  reportWorldviewComment: commentCalls.report('worldview.php', 'report_worldview_comment'),
  getMainCharacters: get<ListPage<Resident> & { characters?: Resident[] }>(
    'worldview.php',
    'get_main_characters',
  )(fieldsOf<ResidentQuery>()),
  listAvailableMainCharacters: get<ListPage<ResidentCandidate> & { already_main?: ResidentCandidate[] }>(
    'worldview.php',
    'list_available_main_characters',
  )(fieldsOf<CandidateQuery>()),
  addMainCharacter: post(
    'worldview.php',
    'add_main_character',
  )(fieldsOf<ResidentRole & { character_id: Id }>()),
  updateMainCharacter: post('worldview.php', 'update_main_character')(fieldsOf<ResidentRole & { id: Id }>()),
  removeMainCharacter: post('worldview.php', 'remove_main_character')(fieldsOf<{ id: Id }>()),
  getWorldStories: get<ListPage<WorldStory>>('worldview.php', 'get_world_stories')(fieldsOf<StoryQuery>()),
  getStoryCategories: get<ListPage<{ id: Id; name: string }>>(
    'worldview.php',
    'get_story_categories',
  )(fieldsOf<CategoryQuery>()),
  getWorldRelationships: get<RelationshipGraph>(
    'worldview.php',
    'get_world_relationships',
  )(fieldsOf<GraphOwner>()),
  saveWorldRelationships: post(
    'worldview.php',
    'save_world_relationships',
    formEncoded,
  )(fieldsOf<NewRelationships>()),
  getMapMarkers: get<{ markers?: MapMarker[] }>('worldview.php', 'get_map_markers')(fieldsOf<WorldRef>()),
  switchWorldVisibility: post(
    'worldview.php',
    'switch_world_visibility',
  )(fieldsOf<{ world_id: Id; visibility: 'public' }>()),
  deleteWorld: post('worldview.php', 'delete_world')(fieldsOf<{ world_id: Id }>()),
  contentModeration: post<{ results?: Partial<ModerationResult>[] }>(
    'worldview.php',
    'content_moderation',
    noLoadingIndicator,
  )(fieldsOf<ModerationRequest>()),
  createWorldDraft: post<{ worldview_id?: Id }>('worldview.php', 'create_draft')(fieldsOf<NewWorld>()),
  finalizeWorldview: post('worldview.php', 'finalize_worldview')(fieldsOf<PublishRequest>()),
  generateWorldName: paid<{ name?: string; word_cost?: number | string }, WorldNameRequest>(
    'worldview.php',
    'generate_world_name',
    noLoadingIndicator,
  ),
  generateContinentName: paid<{ name?: string; desc?: string }, PlaceTextRequest>(
    'worldview.php',
    'generate_continent_name',
  ),
  checkWorldTextCost: get<PriceReply>('worldview.php', 'check_text_cost')(fieldsOf<WorldDraftRef>()),
  generateWorldText: paid<{ description?: string; worldview_id?: Id }, WorldTextRequest>(
    'worldview.php',
    'generate_text',
    noLoadingIndicator,
  ),
  checkWorldMapCost: get<PriceReply>('worldview.php', 'check_map_cost')(fieldsOf<WorldDraftRef>()),
  generateWorldMap: paid('worldview.php', 'generate_map'),
  saveWorldLayout: post<{ id_mapping?: Record<string, Id> }>(
    'worldview.php',
    'save_world_layout',
  )(fieldsOf<WorldLayout>()),
  saveContinentGrid: post(
    'worldview.php',
    'save_continent_grid',
  )(fieldsOf<WorldRef & { continent_id: Id; grid: MapCell[][] }>()),
  saveRuleInstances: post(
    'worldview.php',
    'save_rule_instances',
  )(fieldsOf<WorldRef & { instances: RuleInstance[] }>()),
  saveLevelSystem: post('worldview.php', 'save_level_system')(fieldsOf<WorldRef & { data: LevelSystem }>()),
  getContinentTemplates: get<{ templates?: ContinentTemplate[] }>(
    'worldview.php',
    'get_continent_templates',
  )(),
  getMapElements: get<{ elements?: MapElement[] }>('worldview.php', 'get_map_elements')(),
  validateRegionName: post<{ valid?: boolean | number; reason?: string }>(
    'worldview.php',
    'validate_region_name',
  )(fieldsOf<{ name: string }>()),
}
