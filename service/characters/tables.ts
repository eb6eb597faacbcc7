import { seedOcCharacters } from './seed/characters.ts'
import { seedChats } from './seed/chats.ts'
import { seedMoments } from './seed/moments.ts'

export function characterTables() {
  const ocCharacters = seedOcCharacters()
  return {
    ocCharacters,
    chats: seedChats(ocCharacters),
    moments: seedMoments(ocCharacters),
    /** How often the public moments were looked at from the beginning. */
    momentTurn: 0,
    /** What users like, as `user:moment`. */
    likedMoments: {} as Record<string, boolean>,
  }
}
