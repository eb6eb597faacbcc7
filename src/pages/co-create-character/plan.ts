import type { ProfileTexts, Traits } from '@/api/records/oc-character'
import type { Id } from '@/api/records/reply'
import { exportEditor, type EditorExport } from '@/components/character-editor/editor-export'
import { restPose, type Pose } from '@/components/character-editor/pose/pose'
import type { Equipped } from '@/components/character-editor/wardrobe/equipment'

/** What the service is told of a character. */
export interface CharacterPayload extends Traits, ProfileTexts, Partial<EditorExport> {
  character_id: Id
}

export interface CharacterPlan {
  /** One of `stepOf`. */
  step: number
  /** 0 until the service knows the character. */
  characterId: Id
  traits: Traits
  texts: ProfileTexts
  /** Written by the service at some time, whatever its author has made of it. */
  byAi: Partial<Record<keyof ProfileTexts, boolean>>
  /** This and what is painted from it is replaced, never changed. */
  pose: Pose
  equipped: Equipped
  /** The portrait that the service is painting; without a task until that has begun. */
  painting: { payload: CharacterPayload; since: number; taskId?: Id } | null
  /** The last one that has arrived. */
  portrait: PaintedPortrait | null
  /** Why there is no new portrait, until somebody has read it. */
  problem: Problem | null
  setAsDisplay: boolean
  publishType: 'private' | 'co_create'
}

export interface PaintedPortrait {
  url: string
  /** What it was painted from. */
  payload: CharacterPayload
  /** Its character has it. */
  isSaved?: boolean
}

export interface Problem {
  /** In the service's words, which may lead to a purchase. */
  reason: string
  text: string
}

export const newPlan = (): CharacterPlan => ({
  step: 0,
  characterId: 0,
  traits: {
    race_code: 'human',
    gender: '',
    era: 'modern',
    age: 18,
    occupation: '',
    family_bg: '',
    wealth: '',
    alignment: '',
    social: '',
    intellect: '',
    motivation: '',
    belief: '',
    childhood: '',
    relationship: '',
  },
  texts: { name: '', personality: '', mental_state: '', biography: '' },
  byAi: {},
  pose: restPose,
  equipped: {},
  painting: null,
  portrait: null,
  problem: null,
  setAsDisplay: true,
  publishType: 'private',
})

export const stepOf = { traits: 0, texts: 1, look: 2, painting: 3, preview: 4, publishing: 5 }

/** The look belongs to it only where it is being made. */
export function buildCharacterPayload(plan: CharacterPlan, youngest: number): CharacterPayload {
  const { step, characterId, traits, texts, pose, equipped } = plan
  return {
    character_id: characterId,
    ...traits,
    age: Number(traits.age) || youngest,
    ...texts,
    ...(step === stepOf.look && exportEditor(pose, equipped)),
  }
}
