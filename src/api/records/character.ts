import type { Id } from './reply'

/** A character of a novel. The id is null if the character was only found in the text of an old outline. */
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
  /** 1 (or "1") if the previous chapter says that this character must appear in the next one. */
  is_required_next_chapter?: number | string
  current_situation?: string
}

/** The relationship of a planned character to another one, who is identified by name. */
export interface PlannedRelation {
  character_name: string
  relationship: string
  description: string
  directional: boolean
  [field: string]: unknown
}

/**
 * A character of a story that is still being planned. When the app saves the character, it also sends back the fields
 * that it does not know.
 */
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

/** The description of a character that the author fills in. */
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
