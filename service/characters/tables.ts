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
    /** Characters on their way, who are known to nobody yet. */
    characterDrafts: {} as Table<OcCharacterRow>,
    /** Far above everybody who can be seen, so that somebody keeps the id when published. */
    nextCharacterId: 1001,
    portraits: seedPortraits(ocCharacters),
    /** How often the service has written something about a character. */
    profileTurn: 0,
    /** How often the public moments were looked at from the beginning. */
    momentTurn: 0,
    /** What users like, as `user:moment`. */
    likedMoments: {} as Record<string, boolean>,
    /** The same for characters, whom they like and whom they keep. */
    likedCharacters: {} as Record<string, boolean>,
    keptCharacters: {} as Record<string, boolean>,
    /** Who has passed on whom, as `character:user:day`. */
    characterShares: {} as Record<string, boolean>,
    plays: seedPlays(),
    adventures: seedAdventures(ocCharacters),
    guguLogs: seedGuguLogs(),
    styles,
    ownStyles: seedOwnStyles(styles),
  }
}
