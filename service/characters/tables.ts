import type { Table } from '../core/rows.ts'
import { seedAdventures, seedGuguLogs, seedPlays } from './gugu/seed.ts'
import type { OcCharacterRow } from './rows.ts'
import { seedOcCharacters } from './seed/characters.ts'
import { greetingPolls, seedChats } from './seed/chats.ts'
import { seedChatMessages } from './seed/messages.ts'
import { seedMoments } from './seed/moments.ts'
import { seedPortraits } from './seed/portraits.ts'
import { seedOwnStyles, seedStyles } from './seed/styles.ts'

export function characterTables() {
  const ocCharacters = seedOcCharacters()
  const chats = seedChats(ocCharacters)
  const styles = seedStyles()
  return {
    ocCharacters,
    chats,
    chatMessages: seedChatMessages(chats),
    greetingPolls,
    moments: seedMoments(ocCharacters),
    /** Characters that are still being created. Only their owner can load them. */
    characterDrafts: {} as Table<OcCharacterRow>,
    /**
     * The id of the next new character. A character keeps its id when it moves from `characterDrafts` to
     * `ocCharacters`. So this number has to be higher than all ids in the seed data.
     */
    nextCharacterId: 1001,
    portraits: seedPortraits(ocCharacters),
    /** How often AI has written a name or text for a character. Selects the next sample text. */
    profileTurn: 0,
    /**
     * Counts the requests for page 1 of the public moments (short posts by characters). Each time, the list starts at
     * a different post, so that the user sees new ones after a refresh.
     */
    momentTurn: 0,
    /** The moments that users like. The keys have the form `user:moment`. */
    likedMoments: {} as Record<string, boolean>,
    /**
     * Characters that users like (`liked`) or have among their favorites (`kept`). The keys have the form
     * `user:character`.
     */
    likedCharacters: {} as Record<string, boolean>,
    keptCharacters: {} as Record<string, boolean>,
    /** The days on which users have shared a character. The keys have the form `character:user:day`. */
    characterShares: {} as Record<string, boolean>,
    plays: seedPlays(),
    adventures: seedAdventures(ocCharacters),
    guguLogs: seedGuguLogs(),
    styles,
    ownStyles: seedOwnStyles(styles),
  }
}
