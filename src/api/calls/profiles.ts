import { idAs, get, post, fieldsOf } from '../call-builders'
import type { OcCharacter } from '../records/oc-character'
import type { CreatorWork, FollowListEntry, FoundUser, PublicProfile } from '../records/person'
import type { Id, PageLimitQuery, ListPage } from '../records/reply'
import type { World, WorldStory } from '../records/world'
import type { ListedPost } from '../records/writing-community'

type UserPageQuery = PageLimitQuery & { user_id: Id }
type CreatorPageQuery = PageLimitQuery & { creator_id: Id }
type UserSearch = PageLimitQuery & { keyword: string; has_avatar?: 0 | 1 }

type FollowState = Pick<PublicProfile, 'is_following' | 'followers_count'>

export const profileCalls = {
  getUserProfile: get<PublicProfile>('user-profile.php', 'get_profile')(idAs('user_id')),
  getUserCharacters: get<ListPage<OcCharacter>>(
    'user-profile.php',
    'get_user_characters',
  )(fieldsOf<UserPageQuery>()),
  getUserWorlds: get<ListPage<World>>('user-profile.php', 'get_user_worlds')(fieldsOf<UserPageQuery>()),
  getUserStories: get<ListPage<WorldStory>>(
    'user-profile.php',
    'get_user_stories',
  )(fieldsOf<UserPageQuery>()),
  getUserCommunityPosts: get<ListPage<ListedPost>>(
    'user-profile.php',
    'get_user_community_posts',
  )(fieldsOf<UserPageQuery>()),
  followUser: post<FollowState>('user-profile.php', 'follow_user')(fieldsOf<{ target_user_id: Id }>()),
  reportUser: post('user-profile.php', 'report_user')(fieldsOf<{ target_user_id: Id; reason: string }>()),
  getFollowers: get<ListPage<FollowListEntry>>(
    'user-profile.php',
    'get_followers',
  )(fieldsOf<UserPageQuery>()),
  getFollowing: get<ListPage<FollowListEntry>>(
    'user-profile.php',
    'get_following',
  )(fieldsOf<UserPageQuery>()),
  updateUserBio: post('user-profile.php', 'update_bio')(fieldsOf<{ bio: string }>()),
  updateBio: post('user-profile.php', 'update_bio')(fieldsOf<{ bio: string }>()),
  searchUsers: get<ListPage<FoundUser>>('user-profile.php', 'search_users')(fieldsOf<UserSearch>()),
  getCreatorProfile: get<PublicProfile>('creator-profile.php', 'get_profile')(idAs('creator_id')),
  getCreatorArticles: get<ListPage<CreatorWork>>(
    'creator-profile.php',
    'get_articles',
  )(fieldsOf<CreatorPageQuery>()),
  getCreatorPublicLibrary: get<ListPage<CreatorWork>>(
    'creator-profile.php',
    'get_public_library',
  )(fieldsOf<CreatorPageQuery>()),
}
