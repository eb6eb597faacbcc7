import { formEncoded, get, paid, post, quiet, values } from '../call-builders'
import { comments } from '../comment-calls'
import type { RelationshipGraph } from '../records/relationship-graph'
import type { Id, ListPage, PageSizeQuery, ToggleReply } from '../records/reply'
import type {
  Candidate,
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

interface OfWorld {
  worldview_id: Id
}
/** Of a world that is being made: null before the service knows it. */
interface OfDraft {
  worldview_id: Id | null
}

interface ResidentQuery extends OfWorld, PageSizeQuery {
  /** Empty for everybody. */
  gender?: string
  keyword?: string
}

interface CandidateQuery extends OfWorld, PageSizeQuery {
  source: 'mine' | 'co_create'
  keyword: string
  filter_gender: string
  filter_occupation: string
  sort_field?: string
  sort_order?: string
}

interface ResidentRole extends OfWorld {
  role_title: string
  intro: string
}

interface StoryQuery extends OfWorld, PageSizeQuery {
  sort?: 'newest' | 'hottest' | 'chapters'
  /** Whom it is written for: 0 for all, 1 for men, 2 for women. */
  gender?: number
  primary_category?: string
  secondary_category?: string
  keyword?: string
}

interface CategoryQuery extends OfWorld, PageSizeQuery {
  type: 'primary' | 'secondary'
  keyword: string
}

/** Of the world itself where the story is 0. */
interface GraphPlace {
  worldview_id?: Id
  story_id: Id
}

interface NewRelationships extends GraphPlace {
  /** JSON text of a list. */
  relationships: string
  /** 1: they take the place of all that is stored. */
  clear_all: number
}

interface Moderation {
  texts: (string | { text: string; label: string })[]
  /** Names that belong to somebody else are looked for, too. */
  check_copyright?: boolean
}

/** Lists are JSON texts, and so is the whole of it. */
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

interface PublishedWorld extends OfDraft {
  description: string
  visibility: 'public' | 'private'
  name: string
}

interface NameOrder extends OfWorld {
  config_snapshot: string
  worldview_context: string
}

interface PlaceOrder extends OfWorld {
  continent_template_name: string
  /** Of what stands in a cell. */
  element_type?: string
  generate_type: 'name' | 'desc'
  worldview_context: string
}

interface TextOrder extends OfWorld {
  worldview_name: string
  /** JSON text. */
  config: string
}

/** The whole of it: without continents there are none any more. */
interface WorldLayout extends OfWorld {
  bg_type?: string
  /** Those that are new have the id 0; the reply maps what the app calls them to their ids. */
  continents: (PlacedContinent & { client_id: Id; id: Id })[]
}

type RuleInstance = RuleConfig & { rule_type: 'power_source' | 'power_limit' }

interface Price {
  is_free?: boolean | number | string
  cost?: number | string
}

export const worldCalls = {
  getWorldViewOptions: get<Partial<WorldOptions> & { dimensions?: EraDimension[] }>(
    'worldview.php',
    'get_options',
  )(),
  getWorldEraDimensions: get<{ dimensions?: EraDimension[] }>('worldview.php', 'get_era_dimensions')(),
  getWorldviewDetail: get<World>('worldview.php', 'detail')(values<{ id: Id | null }>()),
  toggleWorldviewLike: post<ToggleReply>('worldview.php', 'toggle_worldview_like')(values<OfWorld>()),
  toggleWorldviewFavorite: post<ToggleReply>('worldview.php', 'toggle_worldview_favorite')(values<OfWorld>()),
  recordWorldviewShare: post(
    'worldview.php',
    'record_worldview_share',
    quiet,
  )(values<OfWorld & { platform: 'copy' }>()),
  getWorldviewComments: comments.list('worldview.php', 'get_worldview_comments'),
  getWorldviewCommentReplies: comments.replies('worldview.php', 'get_worldview_comment_replies'),
  addWorldviewComment: comments.add('worldview.php', 'add_worldview_comment'),
  likeWorldviewComment: comments.like('worldview.php', 'like_worldview_comment'),
  deleteMyWorldviewComment: comments.remove('worldview.php', 'delete_my_worldview_comment'),
  reportWorldviewComment: comments.report('worldview.php', 'report_worldview_comment'),
  getMainCharacters: get<ListPage<Resident> & { characters?: Resident[] }>(
    'worldview.php',
    'get_main_characters',
  )(values<ResidentQuery>()),
  listAvailableMainCharacters: get<ListPage<Candidate> & { already_main?: Candidate[] }>(
    'worldview.php',
    'list_available_main_characters',
  )(values<CandidateQuery>()),
  addMainCharacter: post(
    'worldview.php',
    'add_main_character',
  )(values<ResidentRole & { character_id: Id }>()),
  updateMainCharacter: post('worldview.php', 'update_main_character')(values<ResidentRole & { id: Id }>()),
  removeMainCharacter: post('worldview.php', 'remove_main_character')(values<{ id: Id }>()),
  getWorldStories: get<ListPage<WorldStory>>('worldview.php', 'get_world_stories')(values<StoryQuery>()),
  getStoryCategories: get<ListPage<{ id: Id; name: string }>>(
    'worldview.php',
    'get_story_categories',
  )(values<CategoryQuery>()),
  getWorldRelationships: get<RelationshipGraph>(
    'worldview.php',
    'get_world_relationships',
  )(values<GraphPlace>()),
  saveWorldRelationships: post(
    'worldview.php',
    'save_world_relationships',
    formEncoded,
  )(values<NewRelationships>()),
  getMapMarkers: get<{ markers?: MapMarker[] }>('worldview.php', 'get_map_markers')(values<OfWorld>()),
  switchWorldVisibility: post(
    'worldview.php',
    'switch_world_visibility',
  )(values<{ world_id: Id; visibility: 'public' }>()),
  deleteWorld: post('worldview.php', 'delete_world')(values<{ world_id: Id }>()),
  contentModeration: post<{ results?: Partial<ModerationResult>[] }>(
    'worldview.php',
    'content_moderation',
    quiet,
  )(values<Moderation>()),
  createWorldDraft: post<{ worldview_id?: Id }>('worldview.php', 'create_draft')(values<NewWorld>()),
  finalizeWorldview: post('worldview.php', 'finalize_worldview')(values<PublishedWorld>()),
  generateWorldName: paid<{ name?: string; word_cost?: number | string }, NameOrder>(
    'worldview.php',
    'generate_world_name',
    quiet,
  ),
  generateContinentName: paid<{ name?: string; desc?: string }, PlaceOrder>(
    'worldview.php',
    'generate_continent_name',
  ),
  checkWorldTextCost: get<Price>('worldview.php', 'check_text_cost')(values<OfDraft>()),
  generateWorldText: paid<{ description?: string; worldview_id?: Id }, TextOrder>(
    'worldview.php',
    'generate_text',
    quiet,
  ),
  checkWorldMapCost: get<Price>('worldview.php', 'check_map_cost')(values<OfDraft>()),
  generateWorldMap: paid('worldview.php', 'generate_map'),
  saveWorldLayout: post<{ id_mapping?: Record<string, Id> }>(
    'worldview.php',
    'save_world_layout',
  )(values<WorldLayout>()),
  saveContinentGrid: post(
    'worldview.php',
    'save_continent_grid',
  )(values<OfWorld & { continent_id: Id; grid: MapCell[][] }>()),
  saveRuleInstances: post(
    'worldview.php',
    'save_rule_instances',
  )(values<OfWorld & { instances: RuleInstance[] }>()),
  saveLevelSystem: post('worldview.php', 'save_level_system')(values<OfWorld & { data: LevelSystem }>()),
  getContinentTemplates: get<{ templates?: ContinentTemplate[] }>(
    'worldview.php',
    'get_continent_templates',
  )(),
  getMapElements: get<{ elements?: MapElement[] }>('worldview.php', 'get_map_elements')(),
  validateRegionName: post<{ valid?: boolean | number; reason?: string }>(
    'worldview.php',
    'validate_region_name',
  )(values<{ name: string }>()),
}
