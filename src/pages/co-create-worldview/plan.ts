import type { Id } from '@/api/records/reply'
import type { LevelSystem, RuleConfig } from '@/api/records/world'
import { emptyArchive, type ArchiveSections } from './archive/archive-text'
import type { Continent } from './geography/continents'
import type { Grid } from './geography/grid'

/** What the service is told of a world, in this order. */
export interface WorldConfig {
  world_type: Id | null
  power_sources: Id[]
  power_level: Id | null
  power_limits: Id[]
  continent: Id | null
  climates: Id[]
  terrains: Id[]
  map_style: Id | null
  faction_count: number | null
  era_year: string
  /** The chosen option of each dimension, by their keys. */
  era: Record<string, string>
}

/** By option id. */
export interface RuleConfigs {
  power_sources: Record<string, RuleConfig>
  power_limits: Record<string, RuleConfig>
}

/** What the service has made of the world. */
export interface CreationResult {
  worldview_id?: Id
  /** As it came; its author edits the archive. */
  description?: string
  map_url?: string
}

export const stepOf = { era: 0, rules: 1, geography: 2, style: 3, confirm: 4 }

/** All that the author has made so far, and how much of it the service has. */
export interface WorldPlan {
  /** One of `stepOf`. */
  currentStep: number
  config: WorldConfig
  ruleConfigs: RuleConfigs
  levelSystem: LevelSystem | null
  /** What was typed in the sheets of the rules and not saved yet. */
  typedRules: Record<string, unknown>
  continents: Continent[]
  /** The inside of a continent while it is being edited. */
  openGrid: { continentId: Id; cells: Grid } | null
  draftWorldId: Id | null
  /** The service holds rules, which an empty list has to take back. */
  rulesSent: boolean
  /** At the steps while idle, else at one of the screens that follow them. */
  resultPhase: 'idle' | 'text_done' | 'complete' | 'finalize'
  creationResult: CreationResult
  /** The map that was paid for and has not arrived; after `until` its author may order another one. */
  mapTask: { id: Id; style: Id | null; until: number } | null
  worldName: string
  /** Stays so when its author changes the name. */
  isNamedByAi: boolean
  archive: ArchiveSections
  visibility: 'public' | 'private'
  /** It was sent to be published, and no answer has come. */
  mayBePublished: boolean
  /** Its author went away knowingly, and it was kept for what had been paid. */
  isLeft: boolean
}

/** Under which id the service knows the world. */
export const worldIdOf = ({ creationResult, draftWorldId }: WorldPlan) =>
  creationResult.worldview_id || draftWorldId

export const newPlan = (): WorldPlan => ({
  currentStep: stepOf.era,
  config: {
    world_type: null,
    power_sources: [],
    power_level: null,
    power_limits: [],
    continent: null,
    climates: [],
    terrains: [],
    map_style: null,
    faction_count: null,
    era_year: '',
    era: {},
  },
  ruleConfigs: { power_sources: {}, power_limits: {} },
  levelSystem: null,
  typedRules: {},
  continents: [],
  openGrid: null,
  draftWorldId: null,
  rulesSent: false,
  resultPhase: 'idle',
  creationResult: {},
  mapTask: null,
  worldName: '',
  isNamedByAi: false,
  archive: emptyArchive(),
  visibility: 'private',
  mayBePublished: false,
  isLeft: false,
})
