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
  /**
   * A chapter can require that a character appears in the chapter after it. 1 (or "1") if the latest chapter does so.
   */
  is_required_next_chapter?: number | string
  current_situation?: string
}

/** A relationship of a planned character. `character_name` is the name of the other character. */
export interface PlannedRelation {
  character_name: string
  relationship: string
  description: string
  directional: boolean
  [field: string]: unknown
}

/**
 * A character of a story that is still being planned. The service can add fields that the app does not know. The app
 * keeps them and sends them back when it saves the character.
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

/** The data that the app sends when the author saves a character. */
export interface CharacterFields {
  novel_id: Id
  name: string
  gender: string
  age: string
  identity: string
  personality: string
  biography: string
  exit_chapter: number | null
}
export interface NewCharacter extends CharacterFields {
  type: 'protagonist' | 'supporting'
}
