import type { Endpoint } from './core/call.ts'
import { articleEndpoints } from './articles/endpoints.ts'
import { characterEndpoints } from './characters/endpoints.ts'
import { comicEndpoints } from './comics/endpoints.ts'
import { communityEndpoints } from './community/endpoints.ts'
import { coreEndpoints } from './core/endpoints.ts'
import { creatorEndpoints } from './creators/endpoints.ts'
import { discoverEndpoints } from './discover/endpoints.ts'
import { hubEndpoints } from './hub/endpoints.ts'
import { libraryEndpoints } from './libraries/endpoints.ts'
import { moneyEndpoints } from './money/endpoints.ts'
import { novelEndpoints } from './novels/endpoints.ts'
import { signingEndpoints } from './signing/endpoints.ts'
import { userEndpoints } from './users/endpoints.ts'
import { worldEndpoints } from './worlds/endpoints.ts'
import { writingHelpEndpoints } from './writing-help/endpoints.ts'

/** The endpoints of all subjects, by the file name in their URL, such as `novel.php`. */
export const endpoints: Record<string, Endpoint> = {
  ...articleEndpoints,
  ...characterEndpoints,
  ...comicEndpoints,
  ...communityEndpoints,
  ...coreEndpoints,
  ...creatorEndpoints,
  ...discoverEndpoints,
  ...hubEndpoints,
  ...libraryEndpoints,
  ...moneyEndpoints,
  ...novelEndpoints,
  ...signingEndpoints,
  ...userEndpoints,
  ...worldEndpoints,
  ...writingHelpEndpoints,
}
