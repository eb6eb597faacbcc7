import { idAs, get, post, fieldsOf } from '../call-builders'
import type { SignInReward, SignInSetting, SignInStatus, SignInTask } from '../records/daily-tasks'
import type { Id } from '../records/reply'

export const dailyCalls = {
  getSignInConfig: get<SignInSetting[]>('index.php', 'get_sign_in_config')(),
  getSignInStatus: get<Partial<SignInStatus>>('index.php', 'get_sign_in_status')(),
  /** The reply contains the days on which the user has checked in for the daily reward, such as `2026-11-03`. */
  getMonthSignIns: get<{ records?: string[] }>(
    'index.php',
    'get_month_sign_in_records',
  )((year: number, month: number) => ({ year, month })),
  signInToday: post<SignInReward>('index.php', 'do_sign_in')(() => ({})),
  getDailyTasks: get<{ tasks?: SignInTask[] }>('index.php', 'get_daily_tasks')(),
  claimTaskReward: post<SignInReward>('index.php', 'claim_task_reward')(idAs('task_id')),
  shareArticleForSignIn: post<{ share_url?: string }>(
    'index.php',
    'share_article',
  )(fieldsOf<{ article_id: Id }>()),
}
