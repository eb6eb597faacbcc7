import { by, get, post, values } from '../call-builders'
import type { OcCharacter } from '../records/oc-character'
import type { CreatorWork, FollowListEntry, FoundUser, Person } from '../records/person'
import type { Id, PageLimitQuery, ListPage } from '../records/reply'
import type { World, WorldStory } from '../records/world'
import type { WritingPost } from '../records/writing-community'

type UserPageQuery = PageLimitQuery & { user_id: Id }
type CreatorPageQuery = PageLimitQuery & { creator_id: Id }
type UserSearch = PageLimitQuery & { keyword: string; has_avatar?: 0 | 1 }

type FollowState = Pick<Person, 'is_following' | 'followers_count'>

export const profileCalls = {
  getUserProfile: get<Person>('user-profile.php', 'get_profile')(by('user_id')),
  getUserCharacters: get<ListPage<OcCharacter>>(
    'user-profile.php',
    'get_user_characters',
  )(values<UserPageQuery>()),
  getUserWorlds: get<ListPage<World>>('user-profile.php', 'get_user_worlds')(values<UserPageQuery>()),
  getUserStories: get<ListPage<WorldStory>>('user-profile.php', 'get_user_stories')(values<UserPageQuery>()),
  getUserCommunityPosts: get<ListPage<WritingPost>>(
    'user-profile.php',
    'get_user_community_posts',
  )(values<UserPageQuery>()),
  followUser: post<FollowState>('user-profile.php', 'follow_user')(values<{ target_user_id: Id }>()),
  reportUser: post('user-profile.php', 'report_user')(values<{ target_user_id: Id; reason: string }>()),
  getFollowers: get<ListPage<FollowListEntry>>('user-profile.php', 'get_followers')(values<UserPageQuery>()),
  getFollowing: get<ListPage<FollowListEntry>>('user-profile.php', 'get_following')(values<UserPageQuery>()),
  updateUserBio: post('user-profile.php', 'update_bio')(values<{ bio: string }>()),
  updateBio: post('user-profile.php', 'update_bio')(values<{ bio: string }>()),
  searchUsers: get<ListPage<FoundUser>>('user-profile.php', 'search_users')(values<UserSearch>()),
  getCreatorProfile: get<Person>('creator-profile.php', 'get_profile')(by('creator_id')),
  getCreatorArticles: get<ListPage<CreatorWork>>(
    'creator-profile.php',
    'get_articles',
  )(values<CreatorPageQuery>()),
  getCreatorPublicLibrary: get<ListPage<CreatorWork>>(
    'creator-profile.php',
    'get_public_library',
  )(values<CreatorPageQuery>()),
}
