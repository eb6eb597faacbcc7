import { by, get, post, record } from '../call-builders'

/** Signing in every day, and the tasks of the day. */
export const dailyCalls = {
  getSignInConfig: get('index.php', 'get_sign_in_config')(),
  getSignInStatus: get('index.php', 'get_sign_in_status')(),
  getMonthSignIns: get(
    'index.php',
    'get_month_sign_in_records',
  )((year: number, month: number) => ({
    year,
    month,
  })),
  signInToday: post('index.php', 'do_sign_in')(() => ({})),
  getDailyTasks: get('index.php', 'get_daily_tasks')(),
  claimTaskReward: post('index.php', 'claim_task_reward')(by('task_id')),
  shareArticleForSignIn: post('index.php', 'share_article')(record),
}
