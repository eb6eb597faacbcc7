import { accountCalls } from './calls/accounts'
import { articleCalls } from './calls/articles'
import { bookAnalysisCalls } from './calls/book-analysis'
import { chapterCalls } from './calls/chapters'
import { characterCalls } from './calls/characters'
import { coCreationCalls } from './calls/co-creation'
import { creationCenterCalls } from './calls/creation-center'
import { dailyCalls } from './calls/daily'
import { discoveryCalls } from './calls/discovery'
import { libraryCalls } from './calls/libraries'
import { membershipCalls } from './calls/membership'
import { novelPlanCalls } from './calls/novel-plan'
import { novelCalls } from './calls/novels'
import { profileCalls } from './calls/profiles'
import { walletCalls } from './calls/wallet'
import { worldStoryCalls } from './calls/world-stories'
import { worldCalls } from './calls/worlds'
import { serviceClient } from './service-client'
import { aiWritingCalls } from './ai-writing-calls'

export { convertToFriendlyMessage } from './friendly-texts'
export { API_BASE } from './origin'

/**
 * Most calls of the service by name, including some that no page uses. `get` and `post` take a full URL that begins
 * with `API_BASE`.
 */
export const api = {
  get: serviceClient.get,
  post: serviceClient.post,
  ...accountCalls,
  ...novelCalls,
  ...chapterCalls,
  ...novelPlanCalls,
  ...worldCalls,
  ...worldStoryCalls,
  ...characterCalls,
  ...coCreationCalls,
  ...creationCenterCalls,
  ...libraryCalls,
  ...membershipCalls,
  ...walletCalls,
  ...dailyCalls,
  ...articleCalls,
  ...discoveryCalls,
  ...profileCalls,
  ...bookAnalysisCalls,
  ...aiWritingCalls,
}
