import type { Id } from './reply'

/** Somebody in a novel. Found in an old outline only, a character has no id. */
export interface NovelCharacter {
  id: Id | null
  name: string
  gender?: string
  age?: string
  identity?: string
  personality?: string
  biography?: string
  type?: 'protagonist' | 'supporting'
  /** The chapter in which the character leaves the story. */
  exit_chapter?: number | null
  /** 1 (or "1") when the last chapter has named this character for the next one. */
  is_required_next_chapter?: number | string
  current_situation?: string
}

/** To another character of the same story, by name. */
export interface PlannedRelation {
  character_name: string
  relationship: string
  description: string
  directional: boolean
  [field: string]: unknown
}

/** Somebody in a story that is still being planned. What else the service sends travels on unchanged. */
export interface PlannedCharacter {
  name?: string
  gender?: string
  age?: string
  personality?: string
  identity?: string
  biography?: string
  description?: string
  relationships?: PlannedRelation[] | null
  [field: string]: unknown
}

/** Somebody in a novel as their author describes them. */
export interface CharacterTexts {
  novel_id: Id
  name: string
  gender: string
  age: string
  identity: string
  personality: string
  biography: string
  exit_chapter: number | null
}
export interface NewCharacter extends CharacterTexts {
  type: 'protagonist' | 'supporting'
}
