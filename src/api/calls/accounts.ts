import { by, get, post, quiet, record } from '../call-builders'
import { uploadAvatar } from '../picture-upload'
import type { Id } from '../records/reply'
import type { User } from '../records/user'

export const accountCalls = {
  login: post('index.php', 'login')(record),
  register: post('index.php', 'register_with_sms')(record),
  sendSmsCode: post('index.php', 'send_sms_code')(record),
  sendEmailCode: post('index.php', 'send_email_code')(record),
  getUserInfo: get<User>('index.php', 'get_user_info')(),
  getUserStats: get('index.php', 'get_user_stats')(),
  getSystemStats: get<{ total_users?: number }>('index.php', 'get_system_stats')(),
  getBalance: get<User>('index.php', 'get_user_info')(),
  getUsernameChangeStatus: get('index.php', 'get_username_change_status')(),
  // The page says itself that the name is being reviewed.
  updateUsername: post('index.php', 'update_username', quiet)((new_username: string) => ({ new_username })),
  uploadAvatar,
  changePassword: post('index.php', 'change_password')(record),
  bindPhone: post('index.php', 'bind_phone')(record),
  sendResetCode: post('index.php', 'send_reset_code')(record),
  verifyResetCode: post('index.php', 'verify_reset_code')(record),
  resetPassword: post('index.php', 'reset_password')(record),
  getNotifications: get('index.php', 'get_notifications')(record),
  markNotificationRead: post('index.php', 'mark_notification_read', quiet)(by('notification_id')),
  markAllNotificationsRead: post('index.php', 'mark_all_notifications_read')(() => ({})),
  getPrivacyPolicy: get('index.php', 'get_privacy_policy')(),
  getNewUserReward: get('index.php', 'new_user_reward')(),
  logout: post('index.php', 'logout')(),
  recordShareVisit: (article_id: Id, share_code: string) =>
    post('index.php', 'record_share_visit', quiet)(record)({ article_id, share_code }),
  getInviteConfig: get('index.php', 'invite_reward_config')(),
}
