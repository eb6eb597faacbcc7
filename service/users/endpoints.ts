import type { Endpoint } from '../core/call.ts'
import { avatar } from './answers/avatar.ts'
import { creatorProfile } from './answers/creator-profile.ts'
import { index } from './answers/index.ts'
import { minorMode } from './answers/minor_mode.ts'
import { team } from './answers/team.ts'
import { userProfile } from './answers/user-profile.ts'

export const userEndpoints: Record<string, Endpoint> = {
  'avatar.php': avatar,
  'creator-profile.php': creatorProfile,
  'index.php': index,
  'minor_mode.php': minorMode,
  'team.php': team,
  'user-profile.php': userProfile,
}
