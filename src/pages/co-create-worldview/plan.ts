import type { Id } from '@/api/records/reply'
import type { LevelSystem, RuleConfig } from '@/api/records/world'
import { emptySections, type ArchiveSections } from './world-text/world-text'
import type { Continent } from './geography/continents'
import type { Grid } from './geography/grid'

/** The user's choices. They are sent to the service as JSON, with the fields in this order. */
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
  /**
   * The era has several dimensions, such as war and faith. This maps the key of each dimension to the key of the
   * option that the user has chosen.
   */
  era: Record<string, string>
}

/**
 * The user's texts about the special powers in the world (`power_sources`) and about what it costs to use them
 * (`power_limits`). The keys are the ids of the chosen options.
 */
export interface RuleConfigs {
  power_sources: Record<string, RuleConfig>
  power_limits: Record<string, RuleConfig>
}

/** What AI has made for the world so far. */
export interface CreationResult {
  worldview_id?: Id
  /** The text as AI has written it. The user's edited text is in `WorldPlan.archive`. */
  description?: string
  map_url?: string
}

export const stepNumbers = { era: 0, rules: 1, geography: 2, style: 3, confirm: 4 }

/** The state of the whole wizard. It is stored on the device, so its fields must keep their names. */
export interface WorldPlan {
  /** The current step of the wizard, one of `stepNumbers`. */
  currentStep: number
  config: WorldConfig
  ruleConfigs: RuleConfigs
  levelSystem: LevelSystem | null
  /**
   * Unsaved texts about the rules of the world, such as its special powers. Each key consists of the kind of rule and
   * the id of the rule, such as "power_sources 3".
   */
  typedRules: Record<string, unknown>
  continents: Continent[]
  /** The map of the continent that the user is editing, as a grid of cells. Null while the whole world is shown. */
  openGrid: { continentId: Id; cells: Grid } | null
  draftWorldId: Id | null
  /**
   * Whether rules of the world were ever sent to the service. If so, removing all rules sends an empty list, so that
   * the service deletes them too.
   */
  rulesSent: boolean
  /** `idle` during the steps of the wizard. The other values are the screens that follow the last step. */
  resultPhase: 'idle' | 'text_done' | 'complete' | 'finalize'
  creationResult: CreationResult
  /**
   * The service's task that is drawing a map for which the user has paid. Null once the map has arrived or failed.
   * After `until` the user may pay for another map.
   */
  mapTask: { id: Id; style: Id | null; until: number } | null
  worldName: string
  /** Whether AI has named the world. Stays true if the user changes the name afterwards. */
  isNamedByAi: boolean
  /** The text that describes the world (世界观档案), as the user has edited it, split into its sections. */
  archive: ArchiveSections
  visibility: 'public' | 'private'
  /** Whether a request to publish the world was sent and its outcome is unknown. */
  mayBePublished: boolean
  /**
   * Whether the user has left the wizard before the world was finished. Only set if the world is kept, for example
   * because the user has paid for its map. On the next visit the app asks whether to continue this world.
   */
  isLeft: boolean
}

/** Returns the id that the world has on the service, if it was saved there. */
export const worldIdOf = ({ creationResult, draftWorldId }: WorldPlan) =>
  creationResult.worldview_id || draftWorldId

export const newPlan = (): WorldPlan => ({
  currentStep: stepNumbers.era,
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
  archive: emptySections(),
  visibility: 'private',
  mayBePublished: false,
  isLeft: false,
})
