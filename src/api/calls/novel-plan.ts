import {
  address,
  idAs,
  get,
  idAndPageAs,
  post,
  noLoadingIndicator,
  anyFields,
  retry,
  timeoutSeconds,
  fieldsOf,
} from '../call-builders'
import type { CharacterFields, NewCharacter } from '../records/character'
import type { Foreshadow } from '../records/foreshadow'
import type {
  PlotLineKind,
  PlotLine,
  PlotLineEvent,
  PlotLineRecommendation,
  TimelineUpgradeStatus,
} from '../records/plot-line'
import type { RelationshipGraph } from '../records/relationship-graph'
import type { Id, ListPage } from '../records/reply'
import { serviceClient } from '../service-client'

/** The service sends the fields either in `data` or one level deeper, in `data.data`. */
type Nested<T> = T & { data?: T }

interface Relationships {
  novel_id: Id
  relationships: {
    from_id: Id
    to_id: Id
    relation: string
    description: string
    type: string
    directional: boolean
  }[]
  /** Whether these relationships replace all stored ones. */
  clear_all: boolean
}

type NewForeshadow = Pick<Foreshadow, 'name' | 'content' | 'progress' | 'status'> & { novel_id: Id }

interface NewPlotLine {
  novel_id: Id
  line_type: PlotLineKind
  name: string
  description?: string
  color: string
}

export const novelPlanCalls = {
  createNovelCharacter: post('character.php', 'create')(fieldsOf<NewCharacter>()),
  updateCharacter: post(
    'character.php',
    'update_character',
  )(fieldsOf<CharacterFields & { character_id: Id }>()),
  updateCharacterEnhance: post(
    'character.php',
    'update_character',
    retry,
  )(fieldsOf<CharacterFields & { character_id: Id }>()),
  deleteNovelCharacter: post('character.php', 'delete_character')(fieldsOf<{ character_id: Id }>()),
  deleteLatestMemory: post('character.php', 'delete_latest_memory')(fieldsOf<{ character_id: Id }>()),
  getRelationshipNetwork: get<RelationshipGraph>(
    'character.php',
    'get_relationship_network',
  )(idAs('novel_id')),
  saveRelationships: post('character.php', 'save_relationships', retry)(fieldsOf<Relationships>()),
  deleteRelationship: post('character.php', 'delete_relationship')(anyFields),

  getRequiredCharacters: (novel_id: Id, chapter_num: number) =>
    serviceClient.get<unknown>(
      address('chapter_character.php', 'get_required_characters', { novel_id, chapter_num }),
    ),
  saveChapterCharacters: post('chapter_character.php', 'save_chapter_characters', retry)(anyFields),
  saveCharacterResult: post('chapter_character.php', 'save_character_result')(anyFields),

  getForeshadows: get<Foreshadow[] & ListPage<Foreshadow>>('foreshadow.php', 'list')(idAs('novel_id')),
  createForeshadow: post('foreshadow.php', 'create')(fieldsOf<NewForeshadow>()),
  updateForeshadow: post('foreshadow.php', 'update')(fieldsOf<NewForeshadow & { id: Id }>()),
  deleteForeshadow: post('foreshadow.php', 'delete')(fieldsOf<{ id: Id }>()),
  getChapterForeshadows: get('foreshadow.php', 'get_chapter_foreshadows')(idAs('chapter_id')),
  saveChapterForeshadows: post('foreshadow.php', 'save_chapter_foreshadows', retry)(anyFields),
  autoSelectForeshadow: post('foreshadow.php', 'auto_select')(anyFields),

  getTimelineData: get('timeline.php', 'get_timeline_data')(idAs('novel_id')),
  startUpgrade: (novel_id: Id, force_reupgrade = true) =>
    post('timeline.php', 'start_upgrade', timeoutSeconds(300))(anyFields)({ novel_id, force_reupgrade }),
  getUpgradeProgress: get<Nested<TimelineUpgradeStatus>>(
    'timeline.php',
    'get_upgrade_progress',
  )(idAs('novel_id')),
  skipUpgrade: post('timeline.php', 'skip_upgrade')(idAs('novel_id')),

  getPlotLines: get<Nested<Partial<Record<PlotLineKind, PlotLine[]>>>>(
    'plot_lines.php',
    'get_plot_lines',
  )(idAs('novel_id')),
  getPlotLineEvents: get<Nested<{ events?: PlotLineEvent[]; has_more?: boolean }>>(
    'plot_lines.php',
    'get_plot_line_events',
  )(idAndPageAs('plot_line_id', 10)),
  deleteEvent: get<{ message?: string; msg?: string }>('plot_lines.php', 'delete_event')(idAs('event_id')),
  getCharactersForRomance: get('plot_lines.php', 'get_characters_for_romance')(idAs('novel_id')),
  getFactions: get('plot_lines.php', 'get_factions')(idAs('novel_id')),
  createPlotLine: post<PlotLine>('plot_lines.php', 'create_plot_line')(fieldsOf<NewPlotLine>()),
  deletePlotLine: post('plot_lines.php', 'delete_plot_line')(fieldsOf<{ plot_line_id: Id }>()),
  updatePlotLineEvent: post('plot_lines.php', 'update_event', retry)(anyFields),
  // If the service recommends only one plot line, the reply can contain it directly instead of in `recommendations`.
  recommendTimeline: post<PlotLineRecommendation & { recommendations?: PlotLineRecommendation[] }>(
    'plot_lines.php',
    'recommend_timeline',
    noLoadingIndicator,
  )(fieldsOf<{ novel_id: Id; current_chapter_number: number }>()),
}
