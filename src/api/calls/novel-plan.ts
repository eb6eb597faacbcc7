import { address, by, get, pagesBy, post, quiet, record, retry, seconds, values } from '../call-builders'
import type { CharacterTexts, NewCharacter } from '../records/character'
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
  createNovelCharacter: post('character.php', 'create')(values<NewCharacter>()),
  updateCharacter: post('character.php', 'update_character')(values<CharacterTexts & { character_id: Id }>()),
  updateCharacterEnhance: post(
    'character.php',
    'update_character',
    retry,
  )(values<CharacterTexts & { character_id: Id }>()),
  deleteNovelCharacter: post('character.php', 'delete_character')(values<{ character_id: Id }>()),
  deleteLatestMemory: post('character.php', 'delete_latest_memory')(values<{ character_id: Id }>()),
  getRelationshipNetwork: get<RelationshipGraph>('character.php', 'get_relationship_network')(by('novel_id')),
  saveRelationships: post('character.php', 'save_relationships', retry)(values<Relationships>()),
  deleteRelationship: post('character.php', 'delete_relationship')(record),

  getRequiredCharacters: (novel_id: Id, chapter_num: number) =>
    serviceClient.get<unknown>(
      address('chapter_character.php', 'get_required_characters', { novel_id, chapter_num }),
    ),
  saveChapterCharacters: post('chapter_character.php', 'save_chapter_characters', retry)(record),
  saveCharacterResult: post('chapter_character.php', 'save_character_result')(record),

  getForeshadows: get<Foreshadow[] & ListPage<Foreshadow>>('foreshadow.php', 'list')(by('novel_id')),
  createForeshadow: post('foreshadow.php', 'create')(values<NewForeshadow>()),
  updateForeshadow: post('foreshadow.php', 'update')(values<NewForeshadow & { id: Id }>()),
  deleteForeshadow: post('foreshadow.php', 'delete')(values<{ id: Id }>()),
  getChapterForeshadows: get('foreshadow.php', 'get_chapter_foreshadows')(by('chapter_id')),
  saveChapterForeshadows: post('foreshadow.php', 'save_chapter_foreshadows', retry)(record),
  autoSelectForeshadow: post('foreshadow.php', 'auto_select')(record),

  getTimelineData: get('timeline.php', 'get_timeline_data')(by('novel_id')),
  startUpgrade: (novel_id: Id, force_reupgrade = true) =>
    post('timeline.php', 'start_upgrade', seconds(300))(record)({ novel_id, force_reupgrade }),
  getUpgradeProgress: get<Nested<TimelineUpgradeStatus>>(
    'timeline.php',
    'get_upgrade_progress',
  )(by('novel_id')),
  skipUpgrade: post('timeline.php', 'skip_upgrade')(by('novel_id')),

  getPlotLines: get<Nested<Partial<Record<PlotLineKind, PlotLine[]>>>>(
    'plot_lines.php',
    'get_plot_lines',
  )(by('novel_id')),
  getPlotLineEvents: get<Nested<{ events?: PlotLineEvent[]; has_more?: boolean }>>(
    'plot_lines.php',
    'get_plot_line_events',
  )(pagesBy('plot_line_id', 10)),
  deleteEvent: get<{ message?: string; msg?: string }>('plot_lines.php', 'delete_event')(by('event_id')),
  getCharactersForRomance: get('plot_lines.php', 'get_characters_for_romance')(by('novel_id')),
  getFactions: get('plot_lines.php', 'get_factions')(by('novel_id')),
  createPlotLine: post<PlotLine>('plot_lines.php', 'create_plot_line')(values<NewPlotLine>()),
  deletePlotLine: post('plot_lines.php', 'delete_plot_line')(values<{ plot_line_id: Id }>()),
  updatePlotLineEvent: post('plot_lines.php', 'update_event', retry)(record),
  // If the service recommends only one plot line, the reply can contain it directly instead of in `recommendations`.
  recommendTimeline: post<PlotLineRecommendation & { recommendations?: PlotLineRecommendation[] }>(
    'plot_lines.php',
    'recommend_timeline',
    quiet,
  )(values<{ novel_id: Id; current_chapter_number: number }>()),
}
