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
  /** By novel; one that is not named needs none. */
  upgrades: {
    2: { upgrade_status: 'pending', upgrade_progress: 0, upgraded_chapter_count: 0 },
  } as Record<string, UpgradeRow>,
  /** Percent that each look at an upgrade finds it further on. */
  upgradeStep: 25,
  templates: seedTemplates(),
  /** How often a template was chosen: every time it is another one. */
  templateTurn: 0,
  /** The works that a user shows first, by user. */
  showcases: {} as Record<string, number[]>,
})
