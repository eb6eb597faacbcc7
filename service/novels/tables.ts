import type { UpgradeRow } from './rows.ts'
import { seedCharacters, seedRelations } from './seed/characters.ts'
import { seedForeshadows } from './seed/foreshadows.ts'
import { seedGenerations } from './seed/generations.ts'
import { seedChapters, seedNovels, seedVolumes } from './seed/novels.ts'
import { seedPlotEvents, seedPlotLines } from './seed/plot-lines.ts'
import { seedTemplates } from './seed/templates.ts'

export const novelTables = () => ({
  novels: seedNovels(),
  characters: seedCharacters(),
  relations: seedRelations(),
  volumes: seedVolumes(),
  chapters: seedChapters(),
  generations: seedGenerations(),
  foreshadows: seedForeshadows(),
  plotLines: seedPlotLines(),
  plotEvents: seedPlotEvents(),
  /**
   * Timeline upgrades by novel id. An upgrade adds a timeline to a novel that was written before the app had
   * timelines. Novels without an entry need no upgrade.
   */
  upgrades: {
    2: { upgrade_status: 'pending', upgrade_progress: 0, upgraded_chapter_count: 0 },
  } as Record<string, UpgradeRow>,
  /**
   * A timeline upgrade adds a timeline to an older novel. Each time the app asks for the progress of the upgrade, it
   * advances by this many percent.
   */
  upgradeStep: 25,
  templates: seedTemplates(),
  /** Counts the generated templates and titles, so that the next one is different. */
  templateTurn: 0,
  /** The works in each user's showcase, a row of covers on the page of the user's works. The keys are user ids. */
  showcases: {} as Record<string, number[]>,
})
