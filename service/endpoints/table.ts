import type { Endpoint } from '../call.ts'
import { announcements } from './announcements.ts'
import { articles } from './articles.ts'
import { avatar } from './avatar.ts'
import { banners } from './banners.ts'
import { bookAnalysis } from './book_analysis_v3.ts'
import { chapter } from './chapter.ts'
import { character } from './character.ts'
import { characterCreator } from './character_creator.ts'
import { chapterHistoryApi } from './chapter_history_api.ts'
import { coCreateAgreement } from './co_create_agreement.ts'
import { coupon } from './coupon.ts'
import { chirpWallet } from './chirp_wallet.ts'
import { creationCenter } from './creation_center.ts'
import { creator } from './creator.ts'
import { creatorProfile } from './creator-profile.ts'
import { discover } from './discover.ts'
import { foreshadow } from './foreshadow.ts'
import { generateCover } from './generate_cover.ts'
import { home } from './home.ts'
import { imageTask } from './image_task.ts'
import { index } from './index.ts'
import { memberBanners } from './member_banners.ts'
import { minorMode } from './minor_mode.ts'
import { moments } from './moments.ts'
import { novel } from './novel.ts'
import { payment } from './payment.ts'
import { plotLines } from './plot_lines.ts'
import { privateLibrary } from './private_library.ts'
import { publicLibrary } from './public_library.ts'
import { recommendation } from './recommendation.ts'
import { shortStoryHistoryApi } from './short_story_history_api.ts'
import { signIn7Day } from './sign_in_7day.ts'
import { team } from './team.ts'
import { template } from './template.ts'
import { timeline } from './timeline.ts'
import { userProfile } from './user-profile.ts'
import { version } from './version.ts'
import { vip } from './vip.ts'
import { volumes } from './volumes.ts'
import { wallet } from './wallet.ts'
import { withdrawVerification } from './withdraw_verification.ts'
import { worldview } from './worldview.ts'
import { writingCommunity } from './writing_community.ts'
import { writingLegacyQuote } from './writing_legacy_quote.ts'
import { writingWorkbench } from './writing_workbench.ts'

/** Every endpoint file that the service answers, by its name in the address. */
export const endpoints: Record<string, Endpoint> = {
  'announcements.php': announcements,
  'articles.php': articles,
  'avatar.php': avatar,
  'banners.php': banners,
  'book_analysis_v3.php': bookAnalysis,
  'chapter.php': chapter,
  'character.php': character,
  'character_creator.php': characterCreator,
  'chapter_history_api.php': chapterHistoryApi,
  'co_create_agreement.php': coCreateAgreement,
  'coupon.php': coupon,
  'chirp_wallet.php': chirpWallet,
  'creation_center.php': creationCenter,
  'creator.php': creator,
  'creator-profile.php': creatorProfile,
  'discover.php': discover,
  'foreshadow.php': foreshadow,
  'generate_cover.php': generateCover,
  'home.php': home,
  'image_task.php': imageTask,
  'index.php': index,
  'member_banners.php': memberBanners,
  'minor_mode.php': minorMode,
  'moments.php': moments,
  'novel.php': novel,
  'payment.php': payment,
  'plot_lines.php': plotLines,
  'private_library.php': privateLibrary,
  'public_library.php': publicLibrary,
  'recommendation.php': recommendation,
  'short_story_history_api.php': shortStoryHistoryApi,
  'sign_in_7day.php': signIn7Day,
  'team.php': team,
  'template.php': template,
  'timeline.php': timeline,
  'user-profile.php': userProfile,
  'version.php': version,
  'vip.php': vip,
  'volumes.php': volumes,
  'wallet.php': wallet,
  'withdraw_verification.php': withdrawVerification,
  'worldview.php': worldview,
  'writing_community.php': writingCommunity,
  'writing_legacy_quote.php': writingLegacyQuote,
  'writing_workbench.php': writingWorkbench,
}
