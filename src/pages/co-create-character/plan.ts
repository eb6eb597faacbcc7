import type { ProfileTexts, Traits } from '@/api/records/oc-character'
import type { Id } from '@/api/records/reply'
import { portraitDataOf, type EditorExport } from '@/components/character-editor/portrait-data'
import { restPose, type Pose } from '@/components/character-editor/pose/pose'
import type { Equipped } from '@/components/character-editor/wardrobe/equipment'

export interface CharacterPayload extends Traits, ProfileTexts, Partial<EditorExport> {
  character_id: Id
}

export interface CharacterPlan {
  /** The current step of the wizard, one of the numbers in `steps`. */
  step: number
  /** 0 until the service has created the character. */
  characterId: Id
  traits: Traits
  texts: ProfileTexts
  /** The texts that AI has written, even if the user has changed them since. They are labelled as AI-generated. */
  byAi: Partial<Record<keyof ProfileTexts, boolean>>
  /** Replace the whole object to change it, since Vue does not watch its fields (`markRaw`). */
  pose: Pose
  equipped: Equipped
  /**
   * The request for the portrait that is being drawn. `taskId` is missing until the service has replied to the
   * request.
   */
  painting: { payload: CharacterPayload; since: number; taskId?: Id } | null
  /** The last finished portrait. It stays here while a new one is being generated. */
  portrait: PaintedPortrait | null
  /** Why the last portrait failed. It is set until the user has read the message. */
  problem: Problem | null
  /** Whether the new portrait becomes the one that other pages show for the character. */
  setAsDisplay: boolean
  publishType: 'private' | 'co_create'
}

export interface PaintedPortrait {
  url: string
  /** The data from which this portrait was generated. */
  payload: CharacterPayload
  /** Whether the service has saved the portrait after the user has confirmed it. */
  isSaved?: boolean
}

export interface Problem {
  /** The message of the service. If it is about missing credits, the user is offered a purchase. */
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

export const steps = { traits: 0, texts: 1, look: 2, painting: 3, preview: 4, publishing: 5 }

/**
 * Returns the data of a character for the service. The pose and the clothes are only included in the step `look`,
 * where the user edits them.
 */
export function buildCharacterPayload(plan: CharacterPlan, minAge: number): CharacterPayload {
  const { step, characterId, traits, texts, pose, equipped } = plan
  return {
    character_id: characterId,
    ...traits,
    age: Number(traits.age) || minAge,
    ...texts,
    ...(step === steps.look && portraitDataOf(pose, equipped)),
  }
}
