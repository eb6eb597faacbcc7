import { picture } from '../../core/pictures.ts'
import { tableOf, type Table } from '../../core/rows.ts'
import type { OcCharacterRow, PortraitRow } from '../rows.ts'

const oftenPainted = 4

/** Of one character, three pages of portraits together with those from adventures. */
export const seedPortraits = (characters: Table<OcCharacterRow>) =>
  tableOf(
    Array.from({ length: 16 }, (_, index): PortraitRow => ({
      id: index + 1,
      character_id: oftenPainted,
      url: picture(900, 1200, `${characters[oftenPainted].name}${index + 1}`, 'portrait'),
      edit_data: {},
    })),
  )
