import { by, get, post, record } from '../call-builders'

export const profileCalls = {
  getUserProfile: get('user-profile.php', 'get_profile')(by('user_id')),
  getUserCharacters: get('user-profile.php', 'get_user_characters')(record),
  getUserWorlds: get('user-profile.php', 'get_user_worlds')(record),
  getUserStories: get('user-profile.php', 'get_user_stories')(record),
  getUserCommunityPosts: get('user-profile.php', 'get_user_community_posts')(record),
  followUser: post('user-profile.php', 'follow_user')(record),
  reportUser: post('user-profile.php', 'report_user')(record),
  getFollowers: get('user-profile.php', 'get_followers')(record),
  getFollowing: get('user-profile.php', 'get_following')(record),
  updateUserBio: post('user-profile.php', 'update_bio')(record),
  updateBio: post('user-profile.php', 'update_bio')(record),
  searchUsers: get('user-profile.php', 'search_users')(record),
  getCreatorProfile: get('creator-profile.php', 'get_profile')(by('creator_id')),
  getCreatorArticles: get('creator-profile.php', 'get_articles')(record),
  getCreatorPublicLibrary: get('creator-profile.php', 'get_public_library')(record),
}
