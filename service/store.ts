/*
 * Puts the tables of all subjects together into one flat object, which request handlers read and
 * change as the service's state. Each call runs the table builders again.
 */
import { articleTables } from './articles/tables.ts'
import { characterTables } from './characters/tables.ts'
import { comicTables } from './comics/tables.ts'
import { commentTables } from './comments/tables.ts'
import { communityTables } from './community/tables.ts'
import { coreTables } from './core/tables.ts'
import { creatorTables } from './creators/tables.ts'
import { dailyTables } from './daily/tables.ts'
import { discoverTables } from './discover/tables.ts'
import { hubTables } from './hub/tables.ts'
import { libraryTables } from './libraries/tables.ts'
import { moneyTables } from './money/tables.ts'
import { novelTables } from './novels/tables.ts'
import { signingTables } from './signing/tables.ts'
import { userTables } from './users/tables.ts'
import { worldTables } from './worlds/tables.ts'
import { writingHelpTables } from './writing-help/tables.ts'

/** Creates the service's data: the tables of all subjects, filled with the demo data. */
export function createStore() {
  // These three are built first because other subjects need them: comics take the worlds, comments
  // and creators take the characters, and users take the articles.
  const articles = articleTables()
  const characters = characterTables()
  const worlds = worldTables()
  // Spreading puts the tables on one level, so table names must differ between subjects; a later
  // table would silently replace an earlier one of the same name.
  return {
    ...articles,
    ...characters,
    ...comicTables(worlds),
    ...commentTables(characters),
    ...communityTables(),
    ...coreTables(),
    ...creatorTables(characters),
    ...dailyTables(),
    ...discoverTables(),
    ...hubTables(),
    ...libraryTables(),
    ...moneyTables(),
    ...novelTables(),
    ...signingTables(),
    ...userTables(articles),
    ...worlds,
    ...writingHelpTables(),
  }
}
