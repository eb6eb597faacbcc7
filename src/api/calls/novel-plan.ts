import { address, by, get, pagesBy, post, quiet, record, retry, seconds } from '../call-builders'
import type { Id } from '../records/reply'
import { serviceClient } from '../service-client'

export const novelPlanCalls = {
  createNovelCharacter: post('character.php', 'create')(record),
  updateCharacter: post('character.php', 'update_character')(record),
  updateCharacterEnhance: post('character.php', 'update_character', retry)(record),
  deleteNovelCharacter: post('character.php', 'delete_character')(record),
  deleteLatestMemory: post('character.php', 'delete_latest_memory')(record),
  getRelationshipNetwork: get('character.php', 'get_relationship_network')(by('novel_id')),
  saveRelationships: post('character.php', 'save_relationships', retry)(record),
  deleteRelationship: post('character.php', 'delete_relationship')(record),

  getRequiredCharacters: (novel_id: Id, chapter_num: number) =>
    serviceClient.get(address('chapter_character.php', 'get_required_characters', { novel_id, chapter_num })),
  saveChapterCharacters: post('chapter_character.php', 'save_chapter_characters', retry)(record),
  saveCharacterResult: post('chapter_character.php', 'save_character_result')(record),

  getForeshadows: get('foreshadow.php', 'list')(by('novel_id')),
  createForeshadow: post('foreshadow.php', 'create')(record),
  updateForeshadow: post('foreshadow.php', 'update')(record),
  deleteForeshadow: post('foreshadow.php', 'delete')(record),
  getChapterForeshadows: get('foreshadow.php', 'get_chapter_foreshadows')(by('chapter_id')),
  saveChapterForeshadows: post('foreshadow.php', 'save_chapter_foreshadows', retry)(record),
  autoSelectForeshadow: post('foreshadow.php', 'auto_select')(record),

  getTimelineData: get('timeline.php', 'get_timeline_data')(by('novel_id')),
  startUpgrade: (novel_id: Id, force_reupgrade = true) =>
    post('timeline.php', 'start_upgrade', seconds(300))(record)({ novel_id, force_reupgrade }),
  getUpgradeProgress: get('timeline.php', 'get_upgrade_progress')(by('novel_id')),
  skipUpgrade: post('timeline.php', 'skip_upgrade')(by('novel_id')),

  getPlotLines: get('plot_lines.php', 'get_plot_lines')(by('novel_id')),
  getPlotLineEvents: get('plot_lines.php', 'get_plot_line_events')(pagesBy('plot_line_id', 10)),
  deleteEvent: get('plot_lines.php', 'delete_event')(by('event_id')),
  getCharactersForRomance: get('plot_lines.php', 'get_characters_for_romance')(by('novel_id')),
  getFactions: get('plot_lines.php', 'get_factions')(by('novel_id')),
  createPlotLine: post('plot_lines.php', 'create_plot_line')(record),
  deletePlotLine: post('plot_lines.php', 'delete_plot_line')(record),
  updatePlotLineEvent: post('plot_lines.php', 'update_event', retry)(record),
  recommendTimeline: post('plot_lines.php', 'recommend_timeline', quiet)(record),
}
