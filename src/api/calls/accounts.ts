import { idAs, get, post, noLoadingIndicator, anyFields, fieldsOf } from '../call-builders'
import { uploadAvatar } from '../picture-upload'
import type { InviteRewardConfig, NewUserReward } from '../records/invite'
import type { Notification } from '../records/notification'
import type { Id, ListPage, PageSizeQuery } from '../records/reply'
import type { Login, RenamePrice, UserReply } from '../records/user'

interface Credentials {
  username: string
  password: string
}

interface Registration {
  phone: string
  password: string
  sms_code: string
  /** The invite code of the user who invited this new user. */
  invite_code?: string
}

interface SmsCodeRequest {
  phone: string
  type: 'register' | 'bind_phone'
}

interface PhoneCode {
  phone: string
  code: string
}

interface PasswordChange {
  old_password: string
  new_password: string
}

type NotificationQuery = PageSizeQuery & { is_read?: string }

export const accountCalls = {
  login: post<Partial<Login>>('index.php', 'login')(fieldsOf<Credentials>()),
  register: post<Partial<Login>>('index.php', 'register_with_sms')(fieldsOf<Registration>()),
  sendSmsCode: post('index.php', 'send_sms_code')(fieldsOf<SmsCodeRequest>()),
  sendEmailCode: post('index.php', 'send_email_code')(anyFields),
  getUserInfo: get<UserReply>('index.php', 'get_user_info')(),
  /**
   * Returns counts for the profile page. The service uses several names for the same count, such as `workCount` and
   * `work_count`.
   */
  getUserStats: get<Record<string, number | string>>('index.php', 'get_user_stats')(),
  getSystemStats: get<{ total_users?: number }>('index.php', 'get_system_stats')(),
  getBalance: get<UserReply>('index.php', 'get_user_info')(),
  getRenamePrice: get<RenamePrice>('index.php', 'get_username_change_status')(),
  // No loading indicator: the page itself shows that the new name is being reviewed.
  updateUsername: post<{ need_buy?: boolean | number }>(
    'index.php',
    'update_username',
    noLoadingIndicator,
  )((new_username: string) => ({ new_username })),
  uploadAvatar,
  changePassword: post('index.php', 'change_password')(fieldsOf<PasswordChange>()),
  bindPhone: post('index.php', 'bind_phone')(fieldsOf<{ phone: string; sms_code: string }>()),
  sendResetCode: post('index.php', 'send_reset_code')(fieldsOf<{ phone: string }>()),
  verifyResetCode: post('index.php', 'verify_reset_code')(fieldsOf<PhoneCode>()),
  resetPassword: post('index.php', 'reset_password')(fieldsOf<PhoneCode & { new_password: string }>()),
  getNotifications: get<ListPage<Notification>>(
    'index.php',
    'get_notifications',
  )(fieldsOf<NotificationQuery>()),
  markNotificationRead: post(
    'index.php',
    'mark_notification_read',
    noLoadingIndicator,
  )(idAs('notification_id')),
  markAllNotificationsRead: post('index.php', 'mark_all_notifications_read')(() => ({})),
  getPrivacyPolicy: get('index.php', 'get_privacy_policy')(),
  getNewUserReward: get<NewUserReward>('index.php', 'new_user_reward')(),
  logout: post('index.php', 'logout')(),
  recordShareVisit: (article_id: Id, share_code: string) =>
    post('index.php', 'record_share_visit', noLoadingIndicator)(anyFields)({ article_id, share_code }),
  getInviteConfig: get<InviteRewardConfig>('index.php', 'invite_reward_config')(),
}
