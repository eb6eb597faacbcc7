import { picture } from '../../core/pictures.ts'
import { tableOf, type Table } from '../../core/rows.ts'
import type { OcCharacterRow, PortraitRow } from '../rows.ts'

const characterId = 4

/**
 * Portraits of a single character. The app lists them together with the pictures from the character's adventures
 * (stories that AI writes and illustrates). Together they fill three pages.
 */
export const seedPortraits = (characters: Table<OcCharacterRow>) =>
  tableOf(
    Array.from({ length: 16 }, (_, index): PortraitRow => ({
      id: index + 1,
      character_id: characterId,
      url: picture(900, 1200, `${characters[characterId].name}${index + 1}`, 'portrait'),
      edit_data: {},
    })),
  )
